/*
 * Checks which screen a title of the menu leads to, depending on the user and on what the phone's
 * store holds. `signIn` and the tests fill the store, and `openedScreen` then catches the call of
 * `openView` instead of opening anything.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { questions } from '@/platform/dialogs'
import { store } from '@/platform/store'
import * as views from '@/platform/views'
import { openDestination } from './destinations'
import { visibleMenuItems, menuSections } from './menu'
import { settings } from './settings'

function signIn(type: number, user: object = {}) {
  store.set('userInfo', { userId: 7, ...user })
  store.set('$identityType', { identityType: type })
}

/** Returns the screen that `openDestination` would open for a title. */
function openedScreen(title: string) {
  // The reset clears the calls of earlier titles. Without it, an entry that opens nothing would
  // return the screen of the title before it.
  const openview = vi.spyOn(views, 'openView').mockReset().mockReturnValue(undefined)
  openDestination(title)
  return openview.mock.lastCall?.[0]
}

// The store outlives a test, so what one test puts there could change the destinations of the
// next.
beforeEach(() => store.remove('configArtInfo', 'huevraAccountApply', 'SURL'))

test('every entry of the menu opens a screen', () => {
  // Rights and user fields that show as many menu items as possible; an item that stays hidden
  // would go untested.
  store.set('configArtInfo', { companyFlag: 'MV', showJmsData: true, 'XIAOGUO-DJ': '8812' })
  const everything = {
    attendIntegral: true,
    fitCompayType: 'CASH',
    postType: 'SALES_POST_RETAIL',
    empStructureList: [{}],
  }
  for (const type of [0, 2, 3, 6, 8]) {
    signIn(type, everything)
    // The title is the assertion's message, so a failure names the entry.
    for (const { title } of menuSections.flatMap(visibleMenuItems))
      expect(openedScreen(title), title).toBeTruthy()
  }
})

test('the pre-deposit of a seller and of everybody else', () => {
  signIn(4)
  expect(openedScreen('我的预存款')?.view).toBe('page/guide/sellerPreDepositb')
  signIn(6)
  expect(openedScreen('我的预存款')?.view).toBe('page/wallet')
})

test('lists of art-paint orders get the rights for them', () => {
  const configArtInfo = { companyFlag: 'MV' }
  store.set('configArtInfo', configArtInfo)
  expect(openedScreen('效果订单')?.extrasobj).toEqual({ parentTitle: '效果订单', configArtInfo })
  expect(openedScreen('技师打卡统计')?.extrasobj).toEqual({ parentTitle: '效果单打卡统计', configArtInfo })
})

test('the account application follows the home banner', () => {
  const url = 'https://apply.example/form'
  expect(openedScreen('账号申请书')?.view).toBe('page/other/qdrDesginOpinionInfo')
  // The type can be text: `'0'` counts as 0, so the app's own screen opens although the banner has
  // an address.
  store.set('huevraAccountApply', { type: '0', url })
  expect(openedScreen('账号申请书')?.view).toBe('page/other/qdrDesginOpinionInfo')

  store.set('huevraAccountApply', { type: 3, url, name: '申请' })
  expect(openedScreen('账号申请书')).toEqual({
    view: 'bannerTpl',
    extrasobj: { bannerUrl: url, bannerName: '申请' },
  })
  // With the test server's address in the store, the configured form replaces the banner's own
  // address.
  store.set('SURL', settings.testServerUrl)
  expect(openedScreen('账号申请书')?.extrasobj).toMatchObject({ bannerUrl: expect.stringMatching(/\/HVX$/) })

  // The address contains `http`, but only later on. It has to begin with it, so an alert comes and
  // no screen opens.
  store.set('huevraAccountApply', { type: 3, url: 'javascript:alert(1)//http' })
  expect(openedScreen('账号申请书')).toBeUndefined()
  expect(questions[0]?.text).toBe('无效的访问地址，请联系开发人员检查配置！')
})
