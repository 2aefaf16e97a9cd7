/*
 * Follows a user from the list of craftsmen to a project or a profile, and checks what each of
 * them shares. The city in the stored `userInfo` decides whether anybody is listed, so it is set
 * before the page opens. The expected counts and positions come from the data in `craftsmen.ts`
 * and change with it.
 */
import { expect, test } from 'vitest'
import { inView, pressBack, startTestApp } from '../../../test/app'
import { sharedLink } from '../../../test/shared-link'
import { settings } from '@/core/app/settings'
import { store } from '@/platform/store'
import { closeView, findView, viewStack } from '@/platform/views'

const top = () => viewStack.at(-1)?.id

test('craftsmen of Chengdu lead to what they have done, and are shared with it', async () => {
  const { open, user, sent } = await startTestApp()
  store.set('userInfo', { userId: 7, cityId: 1 })
  const home = await open({ view: 'page/craftsman/craftsmanHome' })
  // One mark for each of the eleven entries in `craftsmen`, which all have a `leveling`.
  expect(await home.findAllByText('已认证')).toHaveLength(11)

  // A tap on the visible picture opens the project in this picture.
  await user.click(home.getByRole('button', { name: '云锦花园' }))
  const detail = await inView('craftsmanProjectDetail')
  await detail.findByText('180m²')
  await detail.findByText(/两遍底漆/)
  // The id of the project, 21, is also the id under which its article is requested.
  expect(sent('/index.php/ApiCms/postSchoolInfo')).toEqual([{ id: '21' }])
  await user.click(detail.getByRole('button', { name: '分享' }))
  // A shared project carries a reduced craftsman: no thumbnails, just the one project, and the
  // article that was loaded. Arrays must match in length here, so a second project would fail the
  // test.
  expect(await sharedLink()).toMatchObject({
    title: '周木生',
    page: `${settings.palettePages}/craftsmanProjectDetail`,
    data: {
      caseThumbList: [],
      caseList: [{ address: '云锦花园' }],
      projectInfoDic: { content: expect.stringContaining('两遍底漆') },
    },
  })
  closeView('shareSheet')
  pressBack()

  await user.click(await home.findByRole('button', { name: /周木生/ }))
  const profile = await inView('craftsmanInfo')
  await user.click(await profile.findByRole('button', { name: '分享' }))
  // The profile shares all five projects of the craftsman, unlike the page of a single project.
  expect((await sharedLink()).data.caseList).toHaveLength(5)
  closeView('shareSheet')
  await user.click(profile.getByText('半岛云邸'))
  // The project is the fifth in `caseList`, and the index counts from 0.
  expect(findView('craftsmanProjectDetail')!.extras).toMatchObject({ projetcIndex: 4 })
})

test('elsewhere nobody is listed, and the user can call', async () => {
  const { open, user } = await startTestApp()
  store.set('userInfo', { userId: 7, cityId: 2 })
  const home = await open({ view: 'page/craftsman/craftsmanHome' })
  await user.click(await home.findByText('赶快给我们推荐匠人吧，有惊喜哦！'))
  expect(top()).toBe('consultTel')
})
