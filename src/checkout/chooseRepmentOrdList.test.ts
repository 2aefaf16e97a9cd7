/*
 * Checks the popup that lists earlier orders with the same goods, whose address the user can take
 * over. A test opens it over an order for two articles and reads the request, the chosen order or
 * the text of an empty list.
 */
import { expect, test } from 'vitest'
import { inView, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { askPopup } from '@/platform/views'

const path = '/app/settlement/findReplenishmentAddress'

async function openChooser(answer?: object) {
  const app = await startTestApp()
  await signInAs('seller')
  if (answer) app.world.answer(path, answer)
  const line = { goodsLineType: 'GOODS', goodsQty: 1 } as const
  const orderInfo = { totalGoodsInfo: [1001, 2].map(id => ({ ...line, id })) }
  // The promise settles once the user has tapped an order, so it is returned without waiting.
  // Awaiting it here would block the test before the tap.
  const chosen = askPopup({
    view: 'page/order/chooseRepmentOrdList',
    extrasobj: { orderInfo, customerId: 600 },
  })
  return { ...app, chosen, chooser: await inView('chooseRepmentOrdList') }
}

test('an earlier order of the same goods lends its address', async () => {
  const { user, sent, chosen, chooser } = await openChooser()
  await user.click(await chooser.findByText(/^重庆市渝北区/))
  // The ids 1001 and 2 of the goods go out as one text, "1001,2".
  expect(sent(path)).toEqual([
    { userId: '100', identityType: '0', structureCode: 'ASC001', gids: '1001,2', cusId: '600' },
  ])
  expect(await chosen).toMatchObject({ ordNo: 'XS2025122800031', deliveryCounty: '渝北区' })
})

test.each([
  ['nothing was found', { body: { code: 0, content: [] } }, '没有相关出货订单!'],
  [
    'the server says so in English',
    { status: 500, body: { message: 'No message available' } },
    '没有相关出货订单!',
  ],
  ['it refuses', { body: { code: -1, message: '门店已停用' } }, '门店已停用'],
])('the list is empty: %s', async (_, answer, text) => {
  const { chooser } = await openChooser(answer)
  await chooser.findByText(text)
})
