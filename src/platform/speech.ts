import { Capacitor } from '@capacitor/core'
import type { SpeechRecognitionPlugin } from '@capgo/capacitor-speech-recognition'
import { endBecausePermissionMissing } from './permissions'
import { PhoneFailure } from './phone-failure'

// Turns speech into text, with the speech recognition of the phone or of the browser.

const language = 'zh-CN'

/** The speech recognition of browsers. TypeScript has no types for it. */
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

export async function canRecognizeSpeech() {
  if (!Capacitor.isNativePlatform()) return Boolean(browserRecognition())
  const { SpeechRecognition } = await import('@capgo/capacitor-speech-recognition')
  // `available` rejects if the installed app is older than this plugin.
  return SpeechRecognition.available().then(
    ({ available }) => available,
    () => false,
  )
}

let currentRecognition: BrowserRecognition | undefined

/**
 * Returns what the user says, or an empty text if nothing was understood. An iPhone listens until `stopSpeechRecognition` is
 * called. Throws if the user doesn't allow the microphone.
 */
export async function recognizeSpeech(): Promise<string> {
  if (!Capacitor.isNativePlatform()) return listenInBrowser()
  const { SpeechRecognition } = await import('@capgo/capacitor-speech-recognition')
  const { speechRecognition } = await SpeechRecognition.requestPermissions()
  if (speechRecognition !== 'granted') return endBecausePermissionMissing(speechRecognition, '麦克风')
  return listenOnPhone(SpeechRecognition)
}

/**
 * Uses the phone's speech recognition. When the user stops it, an iPhone reports the text only in `partialResults`, and
 * Android only in the final answer.
 */
async function listenOnPhone(phone: SpeechRecognitionPlugin) {
  let text = ''
  const rememberText = (heard?: { matches?: string[] }) => void (text = heard?.matches?.[0] ?? text)
  await phone.addListener('partialResults', rememberText)
  await new Promise<void>(resolve => {
    void phone.addListener('listeningState', ({ state }) => state === 'stopped' && resolve())
    const partialResults = Capacitor.getPlatform() === 'ios'
    // `start` rejects if nothing was heard.
    phone.start({ language, maxResults: 1, partialResults }).then(rememberText, () => resolve())
  })
  await phone.removeAllListeners()
  return text
}

/** Stops listening. `recognizeSpeech` then returns what the user has said so far. */
export async function stopSpeechRecognition() {
  currentRecognition?.stop()
  if (!Capacitor.isNativePlatform()) return
  const { SpeechRecognition } = await import('@capgo/capacitor-speech-recognition')
  await SpeechRecognition.stop()
}

const listenInBrowser = () =>
  new Promise<string>((resolve, reject) => {
    let text = ''
    currentRecognition = new (browserRecognition()!)()
    currentRecognition.lang = language
    currentRecognition.onresult = ({ results }) => (text = results[0]?.[0]?.transcript ?? '')
    currentRecognition.onerror = ({ error }) => {
      if (error === 'not-allowed') reject(new PhoneFailure('refused'))
    }
    currentRecognition.onend = () => resolve(text)
    currentRecognition.start()
  })
