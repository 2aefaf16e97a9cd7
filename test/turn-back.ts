import { questions } from '@/platform/dialogs'
import { goBack } from '@/platform/views'

/** Leaves a form and gives up the entry. Returns whether the app asked the user first. */
export async function turnBack(leave: () => unknown = goBack) {
  leave()
  const asked = questions.find(({ text }) => text === '您已编辑信息，关闭后数据将会丢失！')
  asked?.answer('yes')
  await new Promise(resolve => setTimeout(resolve))
  return asked !== undefined
}
