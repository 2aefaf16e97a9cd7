/*
 * Creates a contract twice in a row, with a list and a form as test screens. The first creation
 * succeeds, so its key stays in `created` until the list has shown a fresh answer. Whether the
 * second one raises the question depends on how the list's loading went in between.
 */
import { h } from 'vue'
import { expect, test, vi } from 'vitest'
import { waitUntilSettled, startTestApp } from '../../../test/app'
import { questions } from '@/platform/dialogs'
import { page, registerScreens } from '@/platform/screens'
import { closeView } from '@/platform/views'
import { useCreationWithoutDuplicates, stopAskingAboutDuplicatesOnceSeen } from './create'
import { TransportFailure } from './request'
import { useAction, useLoad } from './work'

let answers: { records: unknown; number: unknown }
/**
 * Reads `answers` at each call, so the test can swap them between two loads; an Error is thrown
 * like a failed request.
 */
const ask = (what: keyof typeof answers) => async () => {
  if (answers[what] instanceof Error) throw answers[what]
  return answers[what]
}
const send = vi.fn(async () => {})

registerScreens({
  records: page(async () => ({
    default: {
      setup() {
        const records = useLoad(ask('records'), { follows: 'contract' })
        // This load follows the same kind but isn't what counts as seen, so its success alone must
        // not stop the question.
        useLoad(ask('number'), { follows: 'contract', isSecondary: true })
        stopAskingAboutDuplicatesOnceSeen('contract', () => records.data.value)
        return () => ''
      },
    },
  })),
  form: page(async () => ({
    default: {
      setup() {
        const contracts = useCreationWithoutDuplicates('contract', {
          question: '可能已提交',
          questionAfterSuccess: '刚刚已提交',
          show: () => {},
        })
        const { run } = useAction(() => contracts.create(send))
        return () => h('button', { onClick: run }, '提交')
      },
    },
  })),
})

test.each([
  ['which the list has shown', ['a'], false, undefined],
  [
    'which it could not show, though their number has come',
    new TransportFailure('abort'),
    false,
    '刚刚已提交',
  ],
  ['which it has shown when it was opened anew', new TransportFailure('abort'), true, undefined],
])('after a record %s, the next one is asked about or not', async (_, records, isOpenedAnew, question) => {
  answers = { records: [], number: 0 }
  const { open, user } = await startTestApp()
  const submit = async () => {
    const form = await open({ view: 'form' } as never)
    await user.click(form.getByText('提交'))
    await waitUntilSettled()
  }
  await open({ view: 'records' } as never)
  await waitUntilSettled()
  // Swapped only after the first load, so that the reload caused by the creation gets it.
  answers = { records, number: 1 }
  await submit()
  // A list counts as seen only while it is visible, so the form is closed first.
  closeView('form')
  await waitUntilSettled()
  if (isOpenedAnew) {
    closeView('records')
    answers.records = ['a']
    await open({ view: 'records' } as never)
    await waitUntilSettled()
  }
  await submit()
  expect(questions[0]?.text).toBe(question)
})
