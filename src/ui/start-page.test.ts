/*
 * Opens a screen built on each of two page frames as the first one of a signed-in user. Going back
 * must not leave it but ask for a second press, and its settings button must lead to the sign-out.
 */
import { h } from 'vue'
import { expect, test } from 'vitest'
import { toasts } from '@/platform/dialogs'
import { page, registerScreens } from '@/platform/screens'
import { openViewIds } from '../../test/launched'
import { inView, pressBack, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import EntriesFrame from './EntriesFrame.vue'
import PageFrame from './PageFrame.vue'

const entries = { icons: [], floating: [], refresh: () => {} }
registerScreens({
  jobs: page(async () => ({ default: { render: () => h(PageFrame, { title: '工作' }) } })),
  tools: page(async () => ({ default: { render: () => h(EntriesFrame, entries) } })),
})

test.each(['jobs', 'tools'])(
  'who begins on a screen of his own stays there, and finds the settings: %s',
  async view => {
    const { open, user } = await startTestApp()
    await signInAs('driver')
    const start = await open({ view, id: 'dispatching' })
    pressBack()
    // `dispatching` is the `id` given to `open`. Finding it alone shows that no other screen lies
    // beneath, which is why the back button is missing, too.
    expect(openViewIds()).toEqual(['dispatching'])
    expect(toasts.map(({ text }) => text)).toEqual(['再按一次退出应用'])
    expect(start.queryByRole('button', { name: '返回' })).toBeNull()
    await user.click(await start.findByRole('button', { name: '设置' }))
    await (await inView('shezhi')).findByText('退出登录')
  },
)
