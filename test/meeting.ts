import { screen, startTestApp } from './app'
import { setNow } from './clock'
import { signInAs } from './sign-in'

export const sheetsPath = '/app/customer/rest/findEmpTodaySchedule'
export const submissionsPath = '/app/customer/rest/empTodaySchedule'
export const systemFiguresPath = '/app/employee/rest/findEmpTodaySchedule'

interface MeetingOptions {
  view?: `page/${'dailyStatistics' | 'personal/sellerLog'}/${'sellerLog' | 'sellerDetail'}`
  extrasobj?: object
  now?: string
}

/** Opens a page of the daily meeting as this user, on the morning of 18 March 2026 unless `now` is set. */
export async function openMeeting(
  who: string,
  { view = 'page/dailyStatistics/sellerLog', extrasobj, now = '2026-03-18T09:00:00' }: MeetingOptions = {},
) {
  setNow(now)
  const app = await startTestApp()
  await signInAs(who)
  const { user } = app
  const page = await app.open({ view, extrasobj })
  const day = () => page.getByPlaceholderText<HTMLInputElement>('请选择日期')
  return {
    ...app,
    page,
    /** Opens a tab of the page on top. */
    lookAt: async (tab: string) => user.click(await screen.findByRole('tab', { name: tab })),
    tap: async (button: string) => user.click(await screen.findByRole('button', { name: button })),
    day,
    async choose(date: string) {
      await user.click(day())
      await user.click(await screen.findByText(date))
      await user.click(screen.getByText('确认'))
    },
    /** Returns the first field under this caption. */
    field: (caption: string) =>
      page
        .getAllByText(caption)[0]!
        .closest('.van-cell')!
        .querySelector<HTMLInputElement>('input, textarea')!,
  }
}
