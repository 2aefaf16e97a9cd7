import { store } from '@/platform/store'
import { openBase, showBase, stack } from '@/platform/views'
import type { User } from '@/core/user'
import { inView, startTestApp } from './app'
import { signInAs } from './sign-in'

type Form = Awaited<ReturnType<typeof inView>>

/** The app as it starts on the phone of somebody who has used these accounts; the last one is signed in. */
export async function launchAs(accounts: string | string[], fields?: Partial<User>) {
  const app = await startTestApp()
  store.set('lauchFlag', 'true')
  for (const account of [accounts].flat()) await signInAs(account, fields)
  openBase('index', 'index')
  showBase('index')
  await inView('index')
  return {
    ...app,
    async tap(form: Form, text: string | RegExp) {
      await app.user.click(await form.findByText(text))
    },
    async press(form: Form, name: string | RegExp) {
      await app.user.click(await form.findByRole('button', { name }))
    },
    async write(form: Form, field: string, text: string) {
      const input = await form.findByPlaceholderText(field)
      await app.user.clear(input)
      await app.user.type(input, text)
    },
  }
}

/** The code of the last text message that the stand-in has sent. */
export async function lastCode() {
  const outbox = await fetch('/servers/main/outbox').then(answer => answer.text())
  return /验证码是 (\d{6})/.exec(outbox)![1]!
}

/** What stands above the tabs. */
export const openIds = () => stack.map(({ id }) => id)
