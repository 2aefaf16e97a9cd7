import { openLibrary } from '../wechat-library'
import type { PaymentSheet } from './wechat'

/** The sheet for a payment through WeChat's library, which then closes the page; nothing where WeChat does not offer it. */
export async function openLibrarySheet(): Promise<PaymentSheet | undefined> {
  const library = await openLibrary()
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
        // Then WeChat has not even asked the payer.
        resolve(errMsg.replace('permission denied', 'fail'))
        if (errMsg === 'chooseWXPay:ok') library.closeWindow()
      }
      library.chooseWXPay({ ...fields, timestamp, complete })
    })
}
