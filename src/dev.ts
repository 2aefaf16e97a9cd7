// Lets `npm run picture` and the browser's console control the app during development.
import type { User } from '@/core/user'
import { restartTabs } from '@/core/user/sign-in'
import { store } from '@/platform/store'
import { closeView, openView, restartView, viewStack } from '@/platform/views'
import { signInAs } from '../test/sign-in'

/** Signs in as an account of the stand-in, and shows this user's home page. */
async function signIn(account: string, user: Partial<User> = {}) {
  store.set('lauchFlag', 'true')
  await signInAs(account, user)
  while (viewStack.length) closeView(viewStack[0])
  restartTabs()
  restartView('index')
}

Object.assign(window, { quendry: { openview: openView, signIn } })
