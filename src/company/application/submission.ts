import { useCreation } from '@/core/server/create'
import { failureText, post, send, withFreshToken } from '@/core/server/request'
import { mayHaveHappened } from '@/core/server/work'
import { alert, confirm } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import type { ApplicationRecord } from './application'

// The company gets its account, and the application is filed. The back-end knows which of it is left to do, and either
// can fail by itself.

const steps = {
  registration: { path: '/app/store/registryOfCashZS', title: '装饰公司和下单人帐号创建' },
  application: { path: '/app/customer/rest/subDesignerSharonOpinion', title: '申请书提交' },
}
type Step = keyof typeof steps
const allSteps = Object.keys(steps) as Step[]

/** By the number of what is known already: where that can be corrected, and what is left to do if it is right. */
const known: Record<number, { field: string; left: Step[] }> = {
  1: { field: 'orderPeopleMobile', left: ['application'] },
  2: { field: 'companyName', left: ['application'] },
  3: { field: 'headMobile', left: allSteps },
}

interface Inspection {
  /** Nothing is to be done when the back-end takes no applications now. */
  left?: Step[]
  refusal?: string
  /** Something is known already. */
  question?: string
  field?: string
}

/** Asks what the back-end knows of the company, its head and whoever orders for it. */
async function inspect(record: ApplicationRecord): Promise<Inspection> {
  const { envelope } = await send<number>('/app/customer/rest/subDesignerSharonOpinion/inspection', record)
  const { code, message = '' } = envelope
  const content = Number(envelope.content)
  if (code === 0) return { left: allSteps }
  if (code !== -1) return { refusal: message || '装饰公司信息检核失败，请稍后重试！' }
  if (content === 4) return { left: ['application'] }
  return { left: allSteps, ...known[content], question: `${message}是否需要修改？` }
}

/** Without an answer it may have happened. */
type State = 'done' | 'refused' | 'unanswered'

async function take(
  step: Step,
  record: ApplicationRecord,
): Promise<{ step: Step; state: State; text: string }> {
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

/** `submit` tells whether all is done. `correct` leads the user to a field that he wants to correct. */
export function useSubmission(correct: (field: string) => void) {
  const view = useView()

  /** How far this company has come: what is done is never sent again. */
  let company = ''
  const states = new Map<Step, State>()

  const applications = useCreation('companyApplication', {
    owner: () => company,
    question: '该公司的申请书上次可能已经提交成功，确定再次提交吗？',
    yes: '再次提交',
    show: () => undefined,
  })

  /** Nothing when the user has to do something first. */
  async function findLeft(record: ApplicationRecord) {
    const undone = allSteps.filter(step => states.get(step) !== 'done')
    if (undone.every(step => states.get(step) === 'refused')) return undone
    const { left, refusal, question, field } = await view.still(withFreshToken(() => inspect(record)))
    if (refusal) void alert(refusal)
    if (question) {
      const answer = await view.still(confirm(question, { title: '温性提示', yes: '修改', no: '继续提交' }))
      if (answer === 'yes' && field) correct(field)
      if (answer !== 'no') return undefined
    }
    return left?.filter(step => undone.includes(step))
  }

  async function submit(record: ApplicationRecord) {
    if (record.companyName !== company) states.clear()
    company = record.companyName
    const left = await findLeft(record)
    if (!left) return false
    if (left.includes('application')) await applications.mustBeWanted()

    const outcomes = await Promise.all(
      left.map(step =>
        step === 'application' ? applications.create(() => take(step, record)) : take(step, record),
      ),
    )
    for (const { step, state } of outcomes) states.set(step, state)
    if (states.get('application') === 'unanswered') applications.mayExist()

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
