/*
 * Checks the redemption codes for gift coupons from both sides: a customer shows his own code, and
 * store staff must enter it before the goods reach the cart. Both tests start with openCoupons,
 * which turns the coupons on the simulated server into gifts before the list loads them.
 */
import { expect, test, vi } from 'vitest'
import { productCoupons } from '../../../backend/loyalty/product-coupons'
import { inView, readAlert, screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { post } from '@/core/server/request'
import { dismissDialog } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { closeView, type ExtrasOf } from '@/platform/views'

// With the exchange closed, needsGiftCode would be false for every coupon and nobody would be
// asked for a code.
vi.mock('@/core/app/features', async load => ({ ...(await load<object>()), isGoodsExchangeClosed: false }))

const type = 'GOODS_COUPONS_CODE'

async function openCoupons(
  account: string,
  extrasobj: ExtrasOf<'page/productCoupon/productCouponGoodsList'>,
) {
  const app = await startTestApp()
  await signInAs(account)
  for (const { about } of productCoupons(app.world)) about.sourceType = 'GIFT_EXCHANGE'
  const list = await app.open({ view: 'page/productCoupon/productCouponGoodsList', extrasobj })
  return {
    ...app,
    list,
    // Searches the whole screen, since dialogs and popups lie outside the list.
    tap: async (name: string) => app.user.click(await screen.findByRole('button', { name })),
  }
}

test('a customer keeps the code that he has told, unless he wants another', async () => {
  const { list, user, tap } = await openCoupons('member', {})
  const [button] = await list.findAllByRole('button', { name: '核销码' })
  const ask = async (answer: () => unknown) => {
    await user.click(button!)
    await screen.findByText('已存在有效的核销码，是否重新获取？')
    await answer()
  }
  // Closes the popup after reading it, so that the next call can't read an old one.
  const shown = async () => {
    const code = (await (await inView('qdrCodeInfoView')).findByText(/^\d{8}$/)).textContent
    closeView('qdrCodeInfoView')
    return code
  }
  await user.click(button!)
  const first = await shown()
  // Turning the question away neither shows a code nor replaces the stored one.
  await ask(dismissDialog)
  expect(store.get(type)).toBe(first)
  await ask(() => tap('继续使用'))
  expect(await shown()).toBe(first)
  await ask(() => tap('重新获取'))
  expect(await shown()).not.toBe(first)
})

// For a company, cusid is the id of its store, 30001, but the code must come from its project
// manager, user 102.
test.each([
  [
    { cusid: 600, cusName: '李业主', cusType: 'MEMBER' },
    { userId: 600, identityType: 6 },
  ],
  [
    { cusid: 30001, cusName: '晨光装饰', cusType: 'COMPANY' },
    { userId: 102, identityType: 2 },
  ],
] as const)('staff pick up gifts of %o with the code of %o', async (customer, giver) => {
  const { list, user, tap, sent } = await openCoupons('seller', customer)
  const code = await post<string>('/app/cusWarrantRecord/generate', { ...giver, type })
  // Choosing a gift opens the code popup at once. It is closed without a code here, so that the
  // use of the coupon is refused below.
  await user.click(await list.findByRole('checkbox', { name: /五合一/ }))
  await inView('qdrWarrantCodeView')
  closeView('qdrWarrantCodeView')
  await user.click(list.getByRole('button', { name: '使用' }))
  expect(await readAlert()).toBe('存在兑换赠送的产品券，需要获取会员核销码哦！')

  // Once the alert has been read, the popup opens again by itself.
  const popup = await inView('qdrWarrantCodeView')
  await user.type(await popup.findByPlaceholderText('请输入核销码'), code)
  await tap('确认')
  await list.findAllByText(`(核销码：${code})`)
  await user.click(list.getByRole('button', { name: '使用' }))
  await inView('cart')
  // A single request shows that the refused attempt sent nothing.
  expect(sent('/app/productCoupon/transform/materialList')).toHaveLength(1)
})
