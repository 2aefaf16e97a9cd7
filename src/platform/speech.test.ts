/*
 * Plays the speech recognition of both systems and checks that stopping it yields the heard text,
 * or an empty one. The mock keeps listeners and the open answer in `phone`, where its `stop` finds
 * them. The test must therefore wait until the app listens before it stops.
 */
import { Capacitor } from '@capacitor/core'
import { expect, test, vi } from 'vitest'
import { onPhone } from '../../test/phone'
import { recognizeSpeech, stopSpeechRecognition } from './speech'

interface Heard {
  matches?: string[]
}

/**
 * Hoisted, because Vitest moves `vi.mock` above the imports and the mock uses this object.
 */
const phone = vi.hoisted(() => ({
  listeners: {} as Record<string, ((event: object) => void) | undefined>,
  /**
   * Ends the promise that `start` has returned: with the text that was heard, or with an error if nothing was heard.
   */
  answer: (_heard?: Heard) => {},
  hears: undefined as string | undefined,
}))

const tell = (event: string, detail: object) => phone.listeners[event]?.(detail)

vi.mock('@capgo/capacitor-speech-recognition', () => ({
  SpeechRecognition: {
    requestPermissions: async () => ({ speechRecognition: 'granted' }),
    addListener: async (event: string, listener: (event: object) => void) =>
      (phone.listeners[event] = listener),
    removeAllListeners: async () => void (phone.listeners = {}),
    // With partial results the promise ends at once without a text, so only the listeners can
    // deliver the text and the end.
    start: ({ partialResults }: { partialResults: boolean }) =>
      partialResults
        ? Promise.resolve(undefined)
        : new Promise<Heard>((resolve, reject) => {
            phone.answer = heard => (heard ? resolve(heard) : reject(new Error('No match')))
          }),
    async stop() {
      const heard = phone.hears ? { matches: [phone.hears] } : undefined
      // An iPhone sends the text only in `partialResults`, not in the final answer.
      if (Capacitor.getPlatform() === 'ios') phone.answer()
      else phone.answer(heard)
      if (heard) tell('partialResults', heard)
      // Comes last, because this state lets `listenOnPhone` remove its listeners and return.
      tell('listeningState', { state: 'stopped' })
    },
  },
}))

test.each<['ios' | 'android', string | undefined]>([
  ['ios', '乳胶漆'],
  ['ios', undefined],
  ['android', '乳胶漆'],
  ['android', undefined],
])('on %s the user reads what he has said once he taps again: %s', async (system, text) => {
  onPhone(system)
  phone.hears = text
  const heard = recognizeSpeech()
  // Stopping earlier would reach no listener, and `heard` would stay pending.
  await vi.waitFor(() => expect(phone.listeners.listeningState).toBeDefined())
  await stopSpeechRecognition()
  expect(await heard).toBe(text ?? '')
})
