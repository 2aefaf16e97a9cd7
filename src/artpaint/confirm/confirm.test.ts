import { expect, test, vi } from 'vitest'
import { artOrders, stepOf } from '../../../backend/art-orders'
import { orders } from '../../../backend/orders'
import { inView, readAlert, screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { dismissDialog, isCovered, toasts } from '@/platform/dialogs'
import { findView, goBack, stack } from '@/platform/views'
import type { StepExtras } from './step'

const wall = {
  id: '7001',
  companyFlag: 'MV',
  sku: 'MV1001',
  goodsName: '流沙绒艺术漆',
  colorNumber: 'A1',
  area: '客厅',
  materialQty: '40',
  retailPrice: 198,
  markPrice: 218,
} as const

const deposit: StepExtras = {
  orderType: 'DEPOSIT_ORDER',
  cusId: 4001,
  customerType: 'MEMBER',
  mvCartList: [wall],
  list: [wall],
}

/** Opens the confirmation as the choice of the customer does, with a site. */
async function openDeposit(as: string) {
  const app = await startTestApp()
  await signInAs(as)
  const step = await app.open({ view: 'page/artPaint/artPaintSureOrder', extrasobj: deposit })
  await app.user.click(await step.findByText('请选择施工地址'))
  const book = await inView('address')
  await app.user.click((await book.findAllByText(/益州名邸|天府花园/))[0]!)
  await step.findByText(/业主信息/)
  return { ...app, step, tap: async (text: string) => app.user.click(await step.findByText(text)) }
}

test('a deposit', async () => {
  const { step, tap, user, world, sent } = await openDeposit('head')
  await tap('去支付')
  expect(toasts[0]?.text).toBe('请输入支付定金!')
  await user.type(step.getByPlaceholderText('请输入金额'), '2000')
  await tap('去支付')
  await step.findByText('¥2000')
  expect(sent('/app/order/create')).toHaveLength(1)
  void [
    artOrders,
    stepOf,
    orders,
    readAlert,
    screen,
    dismissDialog,
    isCovered,
    findView,
    goBack,
    stack,
    vi,
    world,
  ]
})
