import { questions } from '@/platform/dialogs'
import { goBack } from '@/platform/views'

/** The user leaves a form, and gives up what he has entered there. Tells whether he was asked before. */
export async function turnBack(leave: () => unknown = goBack) {
  leave()
  const asked = questions.find(({ text }) => text === '您已编辑信息，关闭后数据将会丢失！')
  asked?.answer('yes')
  await new Promise(resolve => setTimeout(resolve))
  return asked !== undefined
}
