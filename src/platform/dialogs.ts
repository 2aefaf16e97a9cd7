import { computed, reactive, shallowReactive, toValue, type VNode } from 'vue'

// Dialogs and messages that belong to the whole app: they stay when the view that showed them closes. `DialogLayer.vue`
// draws them.

export interface Question {
  key: number
  title: string
  text: string
  /** Shown in place of `text`. */
  content?: () => VNode
  yes: string
  no?: string
  /** More props for the Vant dialog that shows this question. */
  look?: object
  answer: (outcome: DialogOutcome) => void
}

export interface Choice {
  key: number
  title?: string
  /** An explanation for the user, above the options. */
  text?: string
  options: string[]
  answer: (index: number | undefined) => void
}

/** "dismissed": the user has closed the dialog with the back key, without an answer. */
export type DialogOutcome = 'yes' | 'no' | 'dismissed'

/** Open questions and alerts, the oldest first. The user sees only the first one; the others wait. */
export const questions = reactive<Question[]>([])
/** Open sheets of options. The user sees only the newest one. */
export const choices = reactive<Choice[]>([])
export const toasts = reactive<{ text: string; key: number }[]>([])

interface Wait {
  isForUser: boolean
  /** The text on the waiting indicator. A function if the text changes during the wait. */
  text?: string | (() => string)
  /**
   * Called when the user presses the back key: uncovers the app, and the work goes on in the background. Without it,
   * the back key does nothing.
   */
  stopWaiting?: () => void
}

/**
 * All current waits, the newest last. In a wait, either the user waits for the app, or the app waits for the user
 * (`isForUser`).
 */
export const waits = shallowReactive(new Set<Wait>())

/** True while the waiting indicator covers the app. */
export const isAppCovered = computed(() => [...waits].at(-1)?.isForUser === false)
/**
 * Texts that say what the app is doing, the oldest first. The waiting indicator shows the first one if it has no text
 * of its own.
 */
const progressTexts = shallowReactive<(() => string)[]>([])
export const waitingText = computed(() => toValue([...waits].at(-1)?.text) ?? progressTexts[0]?.())

/** Shows a text on the waiting indicator until the work has ended. Doesn't cover the app by itself. */
export async function setWaitingTextWhile<T>(text: () => string, work: Promise<T>) {
  progressTexts.push(text)
  try {
    return await work
  } finally {
    progressTexts.splice(progressTexts.indexOf(text), 1)
  }
}

async function runWait<T>(wait: Wait, work: Promise<T>) {
  waits.add(wait)
  try {
    return await work
  } finally {
    waits.delete(wait)
  }
}

export const coverAppWhile = <T>(work: Promise<T>, text?: Wait['text'], stopWaiting?: Wait['stopWaiting']) =>
  runWait({ isForUser: false, text, stopWaiting }, work)

/** Uncovers the app until the user has answered a popup or has come back from another app. */
export const uncoverAppWhile = <T>(answer: Promise<T>) => runWait({ isForUser: true }, answer)

let lastKey = 0

const showQuestion = (question: Omit<Question, 'answer' | 'key'>) => {
  const answer = new Promise<DialogOutcome>(resolve => {
    const entry: Question = {
      ...question,
      key: ++lastKey,
      answer(outcome) {
        const index = questions.findIndex(other => other.answer === entry.answer)
        if (index < 0) return
        questions.splice(index, 1)
        resolve(outcome)
      },
    }
    questions.push(entry)
  })
  return uncoverAppWhile(answer)
}

export const alert = (text: string, { title = '温馨提示', button = '知道了' } = {}) =>
  showQuestion({ text, title, yes: button }).then(() => undefined)

/** Returns "yes", "no" or "dismissed". */
export const askYesOrNo = (
  text: string,
  { title = '提示', yes = '确定', no = '取消', content, look }: Partial<Question> = {},
) => showQuestion({ text, title, yes, no, content, look })

/** Shows a problem, and a button that calls `help` to solve it. */
export async function offerHelp(question: string, yes: string, help: () => unknown) {
  if ((await askYesOrNo(question, { yes })) === 'yes') void help()
}

/**
 * Lets the user choose from a sheet of options. Returns the index of the chosen one, or nothing if the user closes the
 * sheet.
 */
export function pickOptionIndex(options: string[], title?: string, text?: string) {
  const answer = new Promise<number | undefined>(resolve => {
    const entry: Choice = {
      key: ++lastKey,
      options,
      title,
      text,
      answer(index) {
        const position = choices.findIndex(other => other.answer === entry.answer)
        if (position < 0) return
        choices.splice(position, 1)
        resolve(index)
      },
    }
    choices.push(entry)
  })
  return uncoverAppWhile(answer)
}

/** Shows a short message for 2.5 seconds. A newer message replaces it. */
export function toast(text: string | undefined) {
  if (!text) return
  const key = ++lastKey
  toasts.splice(0, toasts.length, { text, key })
  setTimeout(() => {
    if (toasts[0]?.key === key) toasts.splice(0)
  }, 2500)
}

/**
 * Handles the back key: closes the top dialog or, if the app is covered, calls `stopWaiting`. Returns false if no
 * dialog is open and nothing covers the app.
 */
export function dismissDialog() {
  const choice = choices.at(-1)
  if (questions[0]) questions[0].answer('dismissed')
  else if (choice) choice.answer(undefined)
  else if (isAppCovered.value) [...waits].at(-1)?.stopWaiting?.()
  else return false
  return true
}
