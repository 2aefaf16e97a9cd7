/*
 * Starts the app on top of data that an earlier version has stored, and checks that it signs in,
 * decrypts the saved passwords and finds the served customer, the open payment and the chosen
 * effects again. It then compares the storage with the original texts, so that the earlier version
 * could still read them. The steps share one app and one storage, so their order matters.
 */
import { Capacitor } from '@capacitor/core'
import { expect, test, vi } from 'vitest'
import { startTestApp } from '../test/app'
import { setNow } from '../test/clock'
import { storedEffects, storeChosenEffects } from '@/artpaint/cart'
import { askWhetherToPayAgain } from '@/core/money/payments'
import { currentUser } from '@/core/user'
import { decryptPassword, savedAccounts } from '@/core/user/sign-in'
import { servedCustomer } from '@/core/user/staff'
import { questions } from '@/platform/dialogs'
import { decryptText } from '@/platform/secrets'
import { addPermanentView, showPermanentView } from '@/platform/views'

/**
 * The data that version 4.3.9.0 has stored on phones. Never change these texts. If the app stores data in a new form,
 * it needs a new key, and must still read the old one.
 */
const texts = {
  lauchFlag: 'true',
  oldToken: 'fa308cab-6bb4-433d-84f3-6c9110b35d29',
  SURL: 'http://localhost:3000/servers/main',
  credentialKind: 'staffAccount',
  Acc_pass:
    'f/irzb5MkPeySY8EqjhGoRViSRfsIc7b6iT5mIq1C1DkT523NxcqjaiQMQxT6O40Mavkw1Vkguh4P2k9Ir+EVryMURe9exw=',
  overDateLogin: '1798901658',
  locationLoginList:
    '[{"account":"head","password":"Oe1EpSqMf+cUD2AiF/T5Oi5s8wgLiuVtYpR5r3vkFamkV8zU","userId":104,"name":"陈店长","mobile":"13900000104","type":4,"server":"http://localhost:3000/servers/main"},{"account":"seller","password":"eCLDd+4xgp7V2A213GcNoc2yDIGx3lbxgNZ1PfGvmvp7gTbH","userId":100,"name":"林晓","mobile":"13900000100","type":0,"server":"http://localhost:3000/servers/main"}]',
  $identityType: '{"identityType":0}',
  $userId: '100',
  userInfo: '{"userId":100,"userName":"林晓","name":"林晓","type":0,"storeId":301,"storeType":"ZY"}',
  customerInfo:
    '{"cusId":102,"cusName":"周工长","cusPhone":"13900000102","identityType":"2","customerType":"COMPANY","storeId":30001,"storeName":"晨光装饰","buyingCoupons":true}',
  openPayments:
    '[{"amount":2644.8,"by":"支付宝","time":1798901758914,"due":2644.8,"left":{"order XS2027010214555700101518":0}}]',
  artPaintGoodsInfo:
    '{"mv":[{"companyFlag":"MV","sku":"MV1001","goodsName":"流沙绒艺术漆","retailPrice":198,"id":"7001","area":"客厅","colorNumber":"MV-12","materialQty":36}],"qdr":[],"sn":[{"id":"7014_0","companyFlag":"SN","sku":"SNXG-DZ","goodsName":"定制墙绘","retailPrice":260,"colorNumber":"星空","materialQty":"1"}],"wv":[],"yj":[],"zp":[],"decoration":"家装"}',
}

// Vitest moves this call above the imports, so the modules under test get this storage from the
// start. Names other than `key` yield null.
vi.mock('@aparajita/capacitor-secure-storage', () => ({
  SecureStorage: { getItem: async (name: string) => (name === 'key' ? `${'A'.repeat(43)}=` : null) },
}))

test('a new version goes on with what the former one has left, and the former one could go on with it', async () => {
  // The `time` of the stored payment falls on 2 January 2027 in UTC, so the clock is set to the
  // day after.
  setNow('2027-01-03 09:00')
  // The texts are written unparsed and before the app starts, under the prefix that Capacitor's
  // preferences use in a browser.
  for (const [key, text] of Object.entries(texts)) localStorage.setItem(`CapacitorStorage.${key}`, text)
  // The platform counts as native just for this one call, whose result is dropped. The call must
  // finish before the mock is restored, and the mock must be gone before the app starts.
  const phone = vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true)
  await decryptText('')
  phone.mockRestore()
  const app = await startTestApp()
  addPermanentView('index', 'index')
  showPermanentView('index')

  // Nobody taps anything here: the sign-in has to follow from the stored data. The match also
  // fails if a second login was sent.
  await vi.waitFor(() => expect(app.sent('/app/employee/login')).toMatchObject([{ name: 'seller' }]))
  // The stored `userInfo` has no `structureCode`, so this value shows that the user was loaded
  // anew.
  await vi.waitFor(() => expect(currentUser()?.structureCode).toBe('ASC001'))
  const accounts = savedAccounts()
  expect(accounts.map(({ account }) => account)).toEqual(['head', 'seller'])
  for (const account of accounts) expect(await decryptPassword(account)).toBe('demo1234')
  expect(servedCustomer()).toMatchObject({ cusId: 102, cusName: '周工长', identityType: '2' })

  // The record is the one named in `openPayments`. The promise isn't awaited yet, because it
  // settles after the question is answered below.
  const asked = askWhetherToPayAgain({ due: 2644.8, records: ['order XS2027010214555700101518'] })
  await vi.waitFor(() => expect(questions[0]?.text).toContain('支付宝 ¥2,644.80'))
  questions[0]!.answer('no')
  expect(await asked).toBe(false)

  const effects = storedEffects()
  expect(effects.lines.map(({ colorNumber }) => colorNumber)).toEqual(['MV-12', '星空'])
  // Writing the unchanged effects back makes the comparison below cover the writing too, including
  // a `materialQty` that is a number in one line and a text in the other.
  storeChosenEffects(effects)
  // These four keys are left out of the comparison. Each other text must still match character for
  // character.
  const changing = ['oldToken', 'Acc_pass', 'locationLoginList', 'userInfo']
  for (const [key, text] of Object.entries(texts))
    if (!changing.includes(key)) expect(localStorage.getItem(`CapacitorStorage.${key}`)).toBe(text)
})
