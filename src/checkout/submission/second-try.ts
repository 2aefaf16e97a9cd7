import { confirm } from '@/platform/dialogs'

/**
 * An order that got no answer may exist. Whoever turns back from his orders meets the same button again, which looks like
 * the way to pay that order: he is asked before it places another.
 */
export function useSecondTry(showOrders: () => void) {
  let mayExist = false

  return {
    /** No answer came: the user sees for himself. */
    leaveOpen() {
      mayExist = true
      showOrders()
    },
    async isWanted() {
      if (!mayExist) return true
      const question = '上次提交的订单可能已经生成，请先到【我的订单】核对，以免重复下单！'
      const answer = await confirm(question, { yes: '再次提交', no: '查看订单' })
      if (answer === 'no') showOrders()
      mayExist = answer !== 'yes'
      return !mayExist
    },
  }
}
