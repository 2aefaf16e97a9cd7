/*
 * Checks the advertising page for a signed-in member: painting walls in the offered colours, and
 * the data in its shared link. The link carries the server's answer together with the user's own
 * fields, so it is read back and compared with what was loaded, once with an answer and once after
 * a refusal.
 */
import { expect, test, vi } from 'vitest'
import { startTestApp } from '../../../test/app'
import { sharedLink } from '../../../test/shared-link'
import { signInAs } from '../../../test/sign-in'
import { settings } from '@/core/app/settings'

const path = '/app/goods/popularize/list'

test('a wall takes the colour chosen, and the shared page gets every colour whole', async () => {
  const { open, user } = await startTestApp()
  await signInAs('member')
  const view = await open({ view: 'page/palette/paletteFeatures' })
  const [wall, other] = await view.findAllByRole('group', { name: '选择颜色' })
  const colourOf = (choice: Element) => (choice.previousElementSibling as HTMLElement).style.backgroundColor
  expect(colourOf(wall!)).toBe('#bc9f91')
  await user.click(wall!.querySelectorAll('button')[1]!)
  await vi.waitFor(() => expect(colourOf(wall!)).toBe('#06586e'))
  // Each card keeps its own choice, so painting the first wall leaves the second as it was.
  expect(colourOf(other!)).toBe('#e2bfa6')

  await user.click(view.getByRole('button', { name: '分享' }))
  const { content, ...rest } = (await sharedLink()).data
  expect(content).toHaveLength(7)
  // The server cuts the colours at wrong places. Whole codes of six digits show that the parts
  // were joined and split again at `|` before sharing.
  expect(content[1].colorList).toEqual(['bc9f91', '06586e', '710709'])
  expect(rest).toMatchObject({ code: 0, ie: 6, apiString: settings.serverUrl })
})

test('without its pictures the feature can still be shared', async () => {
  const { open, user, world } = await startTestApp()
  await signInAs('member')
  world.answer(path, { body: { code: -1, message: '活动已结束' } })
  const view = await open({ view: 'page/palette/paletteFeatures' })
  await view.findByText('活动已结束')
  await user.click(view.getByRole('button', { name: '分享' }))
  // Spreading a missing answer adds no fields, so only the three that the app itself supplies
  // remain.
  expect(Object.keys((await sharedLink()).data)).toEqual(['ud', 'ie', 'apiString'])
})
