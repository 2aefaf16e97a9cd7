// Lets `npm run picture` and the browser's console drive the app while it is developed.
import type { User } from '@/core/user'
import { restartTabs } from '@/core/user/sign-in'
import { store } from '@/platform/store'
import { closeView, openview, reload, stack } from '@/platform/views'
import { signInAs } from '../test/sign-in'

/** Signs in as an account of the stand-in back-end, and shows the home as this user has it. */
async function signIn(account: string, user: Partial<User> = {}) {
  store.set('lauchFlag', 'true')
  await signInAs(account, user)
  while (stack.length) closeView(stack[0])
  restartTabs()
  reload('index')
}

Object.assign(window, { quendry: { openview, signIn } })
