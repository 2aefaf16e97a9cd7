import { Capacitor } from '@capacitor/core'
import type { SpeechRecognitionPlugin } from '@capgo/capacitor-speech-recognition'
import { endRefused } from './permissions'
import { PhoneFailure } from './phone-failure'

// Writes down what the user says: the phone's own recognition, or the browser's.

const language = 'zh-CN'

/** What TypeScript doesn't know of browsers. */
interface BrowserRecognition {
  lang: string
  onresult: (event: { results: ArrayLike<ArrayLike<{ transcript: string }>> }) => void
  onerror: (event: { error: string }) => void
  onend: () => void
  start(): void
  stop(): void
}
type Recognitions = Partial<
  Record<'SpeechRecognition' | 'webkitSpeechRecognition', new () => BrowserRecognition>
>

function browserRecognition() {
  const { SpeechRecognition, webkitSpeechRecognition } = window as Recognitions
  return SpeechRecognition ?? webkitSpeechRecognition
}

export async function canListen() {
  if (!Capacitor.isNativePlatform()) return Boolean(browserRecognition())
  const { SpeechRecognition } = await import('@capgo/capacitor-speech-recognition')
  // An app that was installed before it had the plugin rejects.
  return SpeechRecognition.available().then(
    ({ available }) => available,
    () => false,
  )
}

let running: BrowserRecognition | undefined

/**
 * What the user says, and an empty text when nothing was understood. An iPhone listens until `stopListening`. Throws a
 * `PhoneFailure` when the user doesn't allow the microphone.
 */
export async function listen(): Promise<string> {
  if (!Capacitor.isNativePlatform()) return listenInBrowser()
  const { SpeechRecognition } = await import('@capgo/capacitor-speech-recognition')
  const { speechRecognition } = await SpeechRecognition.requestPermissions()
  if (speechRecognition !== 'granted') return endRefused(speechRecognition, '麦克风')
  return listenOnPhone(SpeechRecognition)
}

/** Told to stop, an iPhone gives what it has heard only as partial results, and Android only as the answer. */
async function listenOnPhone(phone: SpeechRecognitionPlugin) {
  let text = ''
  const take = (heard?: { matches?: string[] }) => void (text = heard?.matches?.[0] ?? text)
  await phone.addListener('partialResults', take)
  await new Promise<void>(resolve => {
    void phone.addListener('listeningState', ({ state }) => state === 'stopped' && resolve())
    const partialResults = Capacitor.getPlatform() === 'ios'
    // It rejects when it has heard nothing.
    phone.start({ language, maxResults: 1, partialResults }).then(take, () => resolve())
  })
  await phone.removeAllListeners()
  return text
}

/** `listen` answers with what was said until now. */
export async function stopListening() {
  running?.stop()
  if (!Capacitor.isNativePlatform()) return
  const { SpeechRecognition } = await import('@capgo/capacitor-speech-recognition')
  await SpeechRecognition.stop()
}

const listenInBrowser = () =>
  new Promise<string>((resolve, reject) => {
    let text = ''
    running = new (browserRecognition()!)()
    running.lang = language
    running.onresult = ({ results }) => (text = results[0]?.[0]?.transcript ?? '')
    running.onerror = ({ error }) => {
      if (error === 'not-allowed') reject(new PhoneFailure('refused'))
    }
    running.onend = () => resolve(text)
    running.start()
  })
