import { sendRequest } from '@/core/server/exchange'
import { webAnswerOrNothing } from './back-end'
import { webSettings } from './settings'

/** How WeChat shows a page that is passed on, in the terms of WeChat's library. */
interface Card {
  title: string
  desc: string
  link: string
  imgUrl: string
  type: string
  dataUrl: string
}

/** The functions of WeChat's library that set a page's card. The last two are for older versions of WeChat. */
export const cardSetters = [
  'updateAppMessageShareData',
  'updateTimelineShareData',
  'onMenuShareAppMessage',
  'onMenuShareTimeline',
] as const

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

const loadScript = () =>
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

/** Asks the company's server to sign the address of this page. Only signed pages may use WeChat's library. */
async function requestSignature() {
  const fields = { url: location.href.replace(/#.*/s, '') }
  const question = { base: webSettings.shareSignature, token: false, timeout: 40_000 } as const
  const answer = await webAnswerOrNothing(() => sendRequest('', fields, question))
  return (answer?.body as { data?: Signature } | undefined)?.data
}

/**
 * Loads WeChat's library and returns it when this page may use it. Returns nothing without a signature, and throws if
 * WeChat refuses. Always requests all functions at once: the library doesn't wait for functions that are requested
 * later.
 */
export async function loadWeChatLibrary() {
  const signed = webSettings.shareSignature && (await requestSignature())
  if (!signed) return undefined
  const library = await loadScript()
  const { appId, timestamp, noncestr: nonceStr, signature } = signed
  const jsApiList = [...cardSetters, 'chooseWXPay']
  return new Promise<WeChatLibrary>((resolve, reject) => {
    library.config({ debug: false, appId, timestamp, nonceStr, signature, jsApiList })
    library.error(({ errMsg }) => reject(new Error(errMsg)))
    library.ready(() => resolve(library))
  })
}
