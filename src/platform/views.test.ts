import { expect, test } from 'vitest'
import { startTestApp } from '../../test/app'

test('boots', async () => {
  const app = await startTestApp()
  const view = await app.open({ view: 'index' })
  expect(await view.findByText('Quendry')).toBeTruthy()
})
