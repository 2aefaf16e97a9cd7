import { exchange } from '@/core/server/exchange'
import { orNothing } from './back-end'
import { webSettings } from './settings'

/** What WeChat takes as the card of a page. */
interface Card {
  title: string
  desc: string
  link: string
  imgUrl: string
  type: string
  dataUrl: string
}

/** They set the card of a page; the older ones serve older versions of WeChat. */
export const cardSetters = [
  'updateAppMessageShareData',
  'updateTimelineShareData',
  'onMenuShareAppMessage',
  'onMenuShareTimeline',
] as const

/** WeChat's own library for web pages, as far as they use it. */
interface WeChatLibrary extends Record<(typeof cardSetters)[number], (card: Card) => void> {
  config: (options: object) => void
  ready: (then: () => void) => void
  error: (then: (refusal: { errMsg?: string }) => void) => void
  checkJsApi: (question: {
    jsApiList: string[]
    complete: (answer: { checkResult?: Record<string, boolean> }) => void
  }) => void
  chooseWXPay: (payment: { timestamp: string; complete: (answer: { errMsg?: string }) => void }) => void
  closeWindow: () => void
}

let loading: Promise<WeChatLibrary> | undefined

const load = () =>
  (loading ??= new Promise<WeChatLibrary>((resolve, reject) => {
    const script = document.createElement('script')
    script.src = webSettings.wechatLibrary
    script.onload = () => resolve((window as unknown as { wx: WeChatLibrary }).wx)
    script.onerror = () => {
      loading = undefined
      script.remove()
      reject(new Error('WeChat’s library did not load'))
    }
    document.head.append(script)
  }))

interface Signature {
  appId: string
  timestamp: number | string
  noncestr: string
  signature: string
}

/** WeChat opens its functions only to a page whose address the company has signed. */
async function findSignature() {
  const fields = { url: location.href.replace(/#.*/s, '') }
  const question = { base: webSettings.shareSignature, token: false, timeout: 40_000 } as const
  const answer = await orNothing(() => exchange('', fields, question))
  return (answer?.body as { data?: Signature } | undefined)?.data
}

/**
 * WeChat's library, once it lets this page use it; nothing without a signature. A refusal rejects. It always asks for all
 * functions: once some are open, the library does not wait for others.
 */
export async function openLibrary() {
  const signed = webSettings.shareSignature && (await findSignature())
  if (!signed) return undefined
  const library = await load()
  const { appId, timestamp, noncestr: nonceStr, signature } = signed
  const jsApiList = [...cardSetters, 'chooseWXPay']
  return new Promise<WeChatLibrary>((resolve, reject) => {
    library.config({ debug: false, appId, timestamp, nonceStr, signature, jsApiList })
    library.error(({ errMsg }) => reject(new Error(errMsg)))
    library.ready(() => resolve(library))
  })
}
