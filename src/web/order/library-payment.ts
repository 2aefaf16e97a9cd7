import { loadWeChatLibrary } from '../wechat-library'
import type { PaymentFunction } from './wechat'

/**
 * Returns a function that takes a payment through WeChat's library and then closes the page. Returns nothing if WeChat
 * doesn't offer this.
 */
export async function loadWeChatLibraryPayment(): Promise<PaymentFunction | undefined> {
  const library = await loadWeChatLibrary()
  if (!library) return undefined
  const isOffered = await new Promise(resolve =>
    library.checkJsApi({
      jsApiList: ['chooseWXPay'],
      complete: ({ checkResult }) => resolve(checkResult?.chooseWXPay),
    }),
  )
  if (!isOffered) return undefined

  return ({ timeStamp: timestamp, ...fields }) =>
    new Promise(resolve => {
      const complete = ({ errMsg = '' }) => {
        // After "permission denied", nobody has been asked to pay: the payment has failed.
        resolve(errMsg.replace('permission denied', 'fail'))
        if (errMsg === 'chooseWXPay:ok') library.closeWindow()
      }
      library.chooseWXPay({ ...fields, timestamp, complete })
    })
}
