import { expect, vi } from 'vitest'
import { getToken } from '@/core/server/request'
import { store } from '@/platform/store'
import { addPermanentView, showPermanentView, viewStack } from '@/platform/views'
import type { User } from '@/core/user'
import { inView, startTestApp } from './app'
import { signInAs } from './sign-in'

type Form = Awaited<ReturnType<typeof inView>>

/** Launches the app with its home, on a phone that these accounts have used. The last account is signed in. */
export async function launchAs(accounts: string | string[], fields?: Partial<User>) {
  const app = await startTestApp()
  store.set('lauchFlag', 'true')
  for (const account of [accounts].flat()) await signInAs(account, fields)
  const token = getToken()
  addPermanentView('index', 'index')
  showPermanentView('index')
  // The home renews the login by itself.
  await vi.waitFor(() => expect(getToken()).not.toBe(token))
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

/** Returns the ids of the views that are open above the tabs. */
export const openViewIds = () => viewStack.map(({ id }) => id)
