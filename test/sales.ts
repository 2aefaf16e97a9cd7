import { within } from '@testing-library/dom'
import { expect, vi } from 'vitest'
import { startTestApp } from './app'
import { setNow } from './clock'
import { signInAs } from './sign-in'

export const figuresPath = '/app/statistics/personal/new'
export const successWith = (content: unknown) => ({ body: { code: 0, content } })

/**
 * Opens a page with sales figures in December 2026. `first` has the server's first answers to the requests for figures.
 */
export async function openSales(
  who = 'operations',
  first: ReturnType<typeof successWith> | ReturnType<typeof successWith>[] = [],
  page: 'achievement' | 'achievementQJ' | 'achievementV0' | 'achievementInfo' = 'achievement',
) {
  setNow('2026-12-26 10:00')
  const app = await startTestApp()
  await signInAs(who)
  const { world, user, sent } = app
  for (const one of [first].flat()) world.answer(figuresPath, one)
  const view = await app.open({ view: `page/guide/${page}` })
  const tap = async (text: string) => user.click((await view.findAllByText(text))[0]!)
  const asked = (flag: string) => sent(figuresPath).filter(fields => fields.flag === flag)
  const table = (title: string) => {
    const section = () => view.getByText(title).closest<HTMLElement>('.van-cell-group')!
    return {
      headline: () => section().querySelector('.headline')!.textContent,
      /** Returns the texts of a row without its title. */
      row: (name: string) =>
        [...within(section()).getByText(name).closest('tbody')!.querySelectorAll('.cells > td')]
          .map(cell => cell.textContent)
          .filter(text => text && text !== name),
    }
  }
  const sales = table('销售概况')
  const isThere = (text: string) => vi.waitFor(() => expect(sales.headline()).toContain(text))
  const chooseDay = async (label: string, ...numbers: string[]) => {
    await user.click(view.getByLabelText(label))
    for (const number of numbers) await user.click(await view.findByText(number))
    await user.click(view.getByText('确认'))
    await vi.waitFor(() => expect(view.queryByText('确认')).toBeNull())
  }
  return { ...app, view, tap, asked, table, sales, isThere, chooseDay }
}
