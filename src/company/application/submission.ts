import { useCreationWithoutDuplicates } from '@/core/server/create'
import { failureText, post, postAllowingRefusal, readWithFreshToken } from '@/core/server/request'
import { mayHaveHappened } from '@/core/server/work'
import { alert, askYesOrNo } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import type { ApplicationRecord } from './application'

// An application has two steps: the server creates the company's account, and it files the application. Each step can
// fail alone. The server knows which steps are left.

const steps = {
  registration: { path: '/app/store/registryOfCashZS', title: '装饰公司和下单人帐号创建' },
  application: { path: '/app/customer/rest/subDesignerSharonOpinion', title: '申请书提交' },
}
type Step = keyof typeof steps
const allSteps = Object.keys(steps) as Step[]

/**
 * The server answers with one of these numbers if it already knows the company or a person. The user can correct the
 * entry in `field`, or keep it. If the user keeps it, the steps in `left` are sent.
 */
const knownEntries: Record<number, { field: string; left: Step[] }> = {
  1: { field: 'orderPeopleMobile', left: ['application'] },
  2: { field: 'companyName', left: ['application'] },
  3: { field: 'headMobile', left: allSteps },
}

interface Inspection {
  /** The steps that still have to be sent. Missing if the server refuses the application. */
  left?: Step[]
  refusal?: string
  /** Set if the server already knows the company or a person. Asks whether the user wants to correct this. */
  question?: string
  field?: string
}

/** Asks the server whether it already knows the company, its head or the person who places orders. */
async function inspectApplication(record: ApplicationRecord): Promise<Inspection> {
  const { envelope } = await postAllowingRefusal<number>(
    '/app/customer/rest/subDesignerSharonOpinion/inspection',
    record,
  )
  const { code, message = '' } = envelope
  const content = Number(envelope.content)
  if (code === 0) return { left: allSteps }
  if (code !== -1) return { refusal: message || '装饰公司信息检核失败，请稍后重试！' }
  if (content === 4) return { left: ['application'] }
  return { left: allSteps, ...knownEntries[content], question: `${message}是否需要修改？` }
}

/** "unanswered" means that the step may have succeeded. */
type StepState = 'done' | 'refused' | 'unanswered'

async function sendStep(
  step: Step,
  record: ApplicationRecord,
): Promise<{ step: Step; state: StepState; text: string }> {
  const { path, title } = steps[step]
  try {
    await post(path, record)
    return { step, state: 'done', text: `${title}成功。` }
  } catch (error) {
    if (mayHaveHappened(error))
      return { step, state: 'unanswered', text: `${title}没有收到服务器的确认，可能已经成功。` }
    return { step, state: 'refused', text: `${title}失败：${failureText(error)}` }
  }
}

/**
 * Returns a function that submits an application, and returns whether all steps have succeeded. `correct` leads the
 * user to a field.
 */
export function useAccountApplicationSubmission(correct: (field: string) => void) {
  const view = useView()

  let lastCompanyName = ''
  // The result of each step that was sent for the company `lastCompanyName`. If the user tries again, a step that has
  // succeeded isn't sent again.
  const states = new Map<Step, StepState>()

  const applications = useCreationWithoutDuplicates('companyApplication', {
    owner: () => lastCompanyName,
    question: '该公司的申请书上次可能已经提交成功，确定再次提交吗？',
    yes: '再次提交',
    show: () => undefined,
  })

  /**
   * Returns the steps that still have to be sent. Returns nothing if the server refuses the application, or if the user
   * doesn't want to continue.
   */
  async function findRemainingSteps(record: ApplicationRecord) {
    const undone = allSteps.filter(step => states.get(step) !== 'done')
    if (undone.every(step => states.get(step) === 'refused')) return undone
    const { left, refusal, question, field } = await view.still(
      readWithFreshToken(() => inspectApplication(record)),
    )
    if (refusal) void alert(refusal)
    if (question) {
      const answer = await view.still(
        askYesOrNo(question, { title: '温性提示', yes: '修改', no: '继续提交' }),
      )
      if (answer === 'yes' && field) correct(field)
      if (answer !== 'no') return undefined
    }
    return left?.filter(step => undone.includes(step))
  }

  async function submit(record: ApplicationRecord) {
    if (record.companyName !== lastCompanyName) states.clear()
    lastCompanyName = record.companyName
    const left = await findRemainingSteps(record)
    if (!left) return false
    if (left.includes('application')) await applications.mustBeWanted()

    const outcomes = await Promise.all(
      left.map(step =>
        step === 'application' ? applications.create(() => sendStep(step, record)) : sendStep(step, record),
      ),
    )
    for (const { step, state } of outcomes) states.set(step, state)
    if (states.get('application') === 'unanswered') applications.noteUnanswered()

    const isDone = outcomes.every(({ state }) => state === 'done')
    if (isDone) {
      states.clear()
      if (left.includes('registration')) void alert('系统已自动创建装饰公司和下单人帐号！')
      void alert('您已提交成功，感谢您的支持！')
    } else {
      const isPartDone = [...states.values()].includes('done')
      const texts = outcomes.map(({ text }) => text)
      void alert([...texts, isPartDone ? '再次提交时，已成功的部分不会重复发送。' : ''].join('\n').trim())
    }
    return isDone
  }

  return submit
}
