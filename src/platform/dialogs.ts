import { computed, reactive, shallowReactive, toValue, type VNode } from 'vue'

// What the app says and asks outside any screen. It belongs to the app and survives the view that showed it;
// DialogLayer draws it.

export interface Question {
  key: number
  title: string
  text: string
  /** Stands in place of the text. */
  content?: () => VNode
  yes: string
  no?: string
  /** How its dialog looks otherwise than others, as Vant takes it. */
  look?: object
  answer: (outcome: Outcome) => void
}

export interface Choice {
  key: number
  title?: string
  /** What there is to know before. */
  text?: string
  options: string[]
  answer: (index: number | undefined) => void
}

/** "dismissed": closed without an answer, by the back key. */
export type Outcome = 'yes' | 'no' | 'dismissed'

/** Questions wait for their turn: none replaces another. */
export const questions = reactive<Question[]>([])
export const choices = reactive<Choice[]>([])
export const toasts = reactive<{ text: string; key: number }[]>([])

interface Turn {
  isUsers: boolean
  /** What the user reads while he waits; a function where that changes on the way. */
  text?: string | (() => string)
  /** By this the back key lifts the cover, and the work goes on beside the user. */
  lift?: () => void
}

/** Works that cover the app, and the turns of the user among them; the newest last. */
export const turns = shallowReactive(new Set<Turn>())

/** Whether the waiting indicator covers the app: the newest is work, and the user has nothing to do. */
export const isCovered = computed(() => [...turns].at(-1)?.isUsers === false)
/** What goes on just now, the first told first: whoever waits reads it, where his cover has no text of its own. */
const goingOn = shallowReactive<(() => string)[]>([])
export const waitingText = computed(() => toValue([...turns].at(-1)?.text) ?? goingOn[0]?.())

/** Tells whoever waits what goes on, until the work has ended. It covers nothing. */
export async function telling<T>(text: () => string, work: Promise<T>) {
  goingOn.push(text)
  try {
    return await work
  } finally {
    goingOn.splice(goingOn.indexOf(text), 1)
  }
}

async function during<T>(turn: Turn, end: Promise<T>) {
  turns.add(turn)
  try {
    return await end
  } finally {
    turns.delete(turn)
  }
}

/** Covers the app with the waiting indicator until the work has ended. */
export const whileWaiting = <T>(work: Promise<T>, text?: Turn['text'], lift?: Turn['lift']) =>
  during({ isUsers: false, text, lift }, work)

/** Lifts the cover of what goes on while that waits for the user: for a popup's answer, or another app. */
export const whileUserActs = <T>(answer: Promise<T>) => during({ isUsers: true }, answer)

let lastKey = 0

const ask = (question: Omit<Question, 'answer' | 'key'>) => {
  const answer = new Promise<Outcome>(resolve => {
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
  return whileUserActs(answer)
}

/** Says something that the user must have read. */
export const alert = (text: string, { title = '温馨提示', button = '知道了' } = {}) =>
  ask({ text, title, yes: button }).then(() => undefined)

export const confirm = (
  text: string,
  { title = '提示', yes = '确定', no = '取消', content, look }: Partial<Question> = {},
) => ask({ text, title, yes, no, content, look })

/** Says what stands in the way, and does something about it if the user wants that. */
export async function offer(question: string, yes: string, help: () => unknown) {
  if ((await confirm(question, { yes })) === 'yes') void help()
}

/** A sheet of options from the bottom; the answer is the position of the one chosen. */
export function choose(options: string[], title?: string, text?: string) {
  const answer = new Promise<number | undefined>(resolve => {
    const entry: Choice = {
      key: ++lastKey,
      options,
      title,
      text,
      answer(index) {
        const at = choices.findIndex(other => other.answer === entry.answer)
        if (at < 0) return
        choices.splice(at, 1)
        resolve(index)
      },
    }
    choices.push(entry)
  })
  return whileUserActs(answer)
}

export function toast(text: string | undefined) {
  if (!text) return
  const key = ++lastKey
  toasts.splice(0, toasts.length, { text, key })
  setTimeout(() => {
    if (toasts[0]?.key === key) toasts.splice(0)
  }, 2500)
}

/** Closes what stands uppermost, as the back key does. False: nothing was open. */
export function dismissDialog() {
  const choice = choices.at(-1)
  if (questions[0]) questions[0].answer('dismissed')
  else if (choice) choice.answer(undefined)
  else if (isCovered.value) [...turns].at(-1)?.lift?.()
  else return false
  return true
}
