import { expect, test } from 'vitest'
import { readAlert, startTestApp } from '../../test/app'
import { openOpener } from '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { findView } from '@/platform/views'
import { checkAuthWithUserOperate } from './authority'

const step = { userId: 108, fwOrderNo: 'FW1', companyFlags: ['MV', 'SN'], status: 'UNDER_CONSTRUCTION' }

test('whose order was given to others reads so, and what he has open of it closes', async () => {
  const { world, sent } = await startTestApp()
  await signInAs('artcentre')
  const list = openOpener('artPaintManager', 'refreshList')
  openOpener('artPaintDetail')
  const path = '/app/artLacquer/checkWorkerOperationAuthority'

  world.answer(path, { status: 500 })
  await expect(checkAuthWithUserOperate(step)).rejects.toThrow()
  expect(findView('artPaintDetail')).toBeTruthy()

  world.answer(path, { body: { code: -1, message: 'SN已改派！' } })
  const refused = expect(checkAuthWithUserOperate(step)).rejects.toThrow()
  expect(await readAlert()).toBe('主题墙绘已改派！')
  await refused
  expect(await list.answered('artPaintDetail')).toHaveLength(1)
  expect(sent(path).at(-1)).toMatchObject({ fwOrderNo: 'FW1', companyFlags: '["MV","SN"]' })
})
