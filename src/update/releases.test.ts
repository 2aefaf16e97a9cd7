/*
 * Follows the release notes through the app: from the settings to the list, the details and the
 * preview, and from the line on the home. The expected texts come from thisRelease and the JSON
 * list, so a new release needs no change here.
 */
import { expect, test } from 'vitest'
import { inView, pressBack, screen } from '../../test/app'
import { launchAs, openViewIds } from '../../test/launched'
import { isShown } from '@/core/app/hidden'
import { thisRelease } from '@/core/app/release-notes'
import { openByPath } from '@/platform/views'
import formerReleases from './releases.json'

test('from the settings the user reads what each release has brought', async () => {
  isShown.releaseNotes = true
  const { user } = await launchAs('member')
  openByPath({ view: 'page/personal/shezhi' })
  await user.click(await screen.findByText('更新日志'))

  const list = await inView('updateLog')
  const entries = await list.findAllByText(/^V\d/)
  const versions = [thisRelease, ...formerReleases].map(({ version }) => version)
  expect(entries.map(({ textContent }) => textContent)).toEqual(versions)

  // Two releases have the same version. Each must show its own notes.
  const twin = formerReleases.findIndex(({ version }, at) => version === formerReleases[at + 1]?.version)
  for (const at of [twin, twin + 1]) {
    // The list begins with the running release, so the former release at index 0 is entry 1. Going
    // back after each detail uncovers the same list for the next tap.
    await user.click(entries[1 + at]!)
    const detail = await inView('updateLogDetail')
    for (const line of formerReleases[at]!.content) await detail.findByText(line)
    pressBack()
  }

  await user.click(list.getByText('预览'))
  await (await inView('updateLogInfo')).findByText(thisRelease.content[0]!)
})

test.each([
  { account: 'seller', opened: ['updateLogDetail'] },
  { account: 'member', opened: [] },
])('$account sees on the home what is new', async ({ account, opened }) => {
  isShown.releaseNotes = true
  const { user } = await launchAs(account)
  const line = await screen.findByText(thisRelease.content[0]!)
  // The length of opened serves twice: a seller finds one labelled element and a tap opens the
  // detail, a member finds none and stays on the home.
  expect(screen.queryAllByLabelText('更新日志')).toHaveLength(opened.length)
  await user.click(line)
  expect(openViewIds()).toEqual(opened)
})
