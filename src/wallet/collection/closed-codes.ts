import { me } from '@/core/user'
import { confirm } from '@/platform/dialogs'
import { store } from '@/platform/store'
import type { useView } from '@/platform/use-view'
import type { Collection } from './collection'
import { findPaymentResult, type PayCode } from './pay-code'

// A code can be paid after it was closed, and nobody hears of it. Before the same payer gets another one, the seller
// learns what became of those that he had.

interface ShownCode extends Pick<PayCode, 'kind' | 'orderNumber'> {
  owner: string
  amount: string
}

const stored = 'shownPayCodes'
const shownCodes = () => store.json<ShownCode[]>(stored) ?? []
const ownerOf = ({ payer }: Collection) => [me().userId, payer.customerType, payer.cusId].join()

/** It can be paid from now on; the oldest no longer can. */
export function keepCode(collection: Collection, { kind, orderNumber }: PayCode) {
  const shown = { owner: ownerOf(collection), amount: collection.amount, kind, orderNumber }
  store.setJson(stored, [shown, ...shownCodes()].slice(0, 50))
}

/** The seller knows how its payment has ended. */
export const forgetCode = ({ orderNumber }: Pick<PayCode, 'orderNumber'>) =>
  store.setJson(
    stored,
    shownCodes().filter(code => code.orderNumber !== orderNumber),
  )

/** Whether the payer is to get a new code: if he has paid an earlier one, the seller reads so and decides. */
export async function mayCollect(
  collection: Collection,
  { still }: Pick<ReturnType<typeof useView>, 'still'>,
) {
  const earlier = shownCodes().filter(({ owner }) => owner === ownerOf(collection))
  const results = await still(Promise.all(earlier.map(findPaymentResult)))
  const paid = earlier.filter((_, place) => results[place]?.isPaid)
  const amounts = paid.map(({ amount }) => `¥${amount}`).join('、')
  const question = `${collection.payer.cusName}已支付之前的付款码（${amounts}），确认再次收款吗？`
  const answer = paid.length ? await still(confirm(question, { yes: '再次收款', no: '查看记录' })) : 'yes'
  earlier.filter((_, place) => results[place]).forEach(forgetCode)
  return answer === 'yes'
}
