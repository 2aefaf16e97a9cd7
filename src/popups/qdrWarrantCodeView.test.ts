import { expect, test } from 'vitest'
import { startTestApp } from '../../test/app'
import { openOpener } from '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { post } from '@/core/request'
import { toasts } from '@/platform/dialogs'
import { findView } from '@/platform/views'

const id = 'qdrWarrantCodeView'

test.each([
  { opener: 'order', type: 'CASH_COUPONS_CODE', title: '优惠券核销' },
  { opener: 'productCouponGoodsList', type: 'GOODS_COUPONS_CODE', title: '产品券核销' },
])(
  '$title answers only a valid code, typed with or without blanks',
  async ({ opener: from, type, title }) => {
    const app = await startTestApp()
    await signInAs('seller')
    const code = await post<string>('/app/cusWarrantRecord/generate', { userId: 600, identityType: 6, type })
    const opener = openOpener(from, 'updateWarrantCode')
    const popup = await app.open({ view: id, extrasobj: { cusInfo: { cusId: 600, cusName: '李业主' } } })
    await popup.findByText(title)
    const field = popup.getByPlaceholderText('请输入核销码')
    const confirm = async (typed: string) => {
      await app.user.clear(field)
      if (typed) await app.user.type(field, typed)
      await app.user.click(popup.getByRole('button', { name: '确认' }))
    }

    await confirm('')
    expect(toasts[0]?.text).toBe('请输入核销码！')
    app.world.answer('/app/cusWarrantRecord/getCusWarrant', { body: { code: 0, content: null } })
    await confirm('1')
    await expect.poll(() => toasts[0]?.text).toBe('核销码校验失败，请检查重试！')
    expect(findView(id)).toBeDefined()

    await confirm(`${code.slice(0, 4)} ${code.slice(4)}`)
    expect(await opener.answered(id)).toEqual([['updateWarrantCode', { warrantCode: code }]])
    expect(app.sent('/app/cusWarrantRecord/getCusWarrant').at(-1)).toEqual({
      userId: '100',
      identityType: '0',
      type,
      warrantCode: code,
      cusId: '600',
    })
  },
)

test('a scanned code stands in the field, and scanning is left to the opener', async () => {
  const app = await startTestApp()
  const opener = openOpener('order', 'updateWarrantCode')
  const popup = await app.open({ view: id, extrasobj: { infoDic: { warrantCode: '12345678' } } })
  await popup.findByDisplayValue('12345678')
  await app.user.click(popup.getByRole('button', { name: '扫一扫' }))
  expect(await opener.answered(id)).toEqual([['updateWarrantCode', { scanCode: 'scanCode' }]])
  expect(app.sent('/app/cusWarrantRecord/getCusWarrant')).toEqual([])
})
