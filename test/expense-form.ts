import { expect, vi } from 'vitest'
import { inView, startTestApp } from './app'
import { signInAs } from './sign-in'

/** Opens the form of a filing or a claim. Returns functions that fill it in as the user does. */
export async function openExpenseForm(
  view: 'createActivity' | 'createReimbursement',
  account: string,
  extrasobj = {},
) {
  const app = await startTestApp()
  await signInAs(account)
  const form = await app.open({ view: `page/Audit/${view}`, extrasobj })
  const { user } = app
  const field = (label: string, place = 0) =>
    form
      .getAllByText(label)
      [place]!.closest('.van-field')!
      .querySelector<HTMLInputElement>('input, textarea')!

  /** Taps a field, then one of the names in the list that opens. */
  const chooseIn = (id: string) => async (label: string, name: string, place?: number) => {
    await vi.waitFor(() => field(label, place))
    await user.click(field(label, place))
    await user.click(await (await inView(id)).findByText(name))
    await vi.waitFor(() => expect(field(label, place).value).toBe(name))
  }

  return {
    ...app,
    form,
    field,
    tap: async (text: string) => user.click(await form.findByText(text)),
    choose: chooseIn('sortItemList'),
    /** Taps a field, then a name in a list that shows more than the names. */
    chooseFrom: chooseIn('selectedAuditItem'),
    /** Types an amount, and leaves the field. */
    async enter(label: string, money: string, place?: number) {
      await vi.waitFor(() => field(label, place))
      await user.clear(field(label, place))
      await user.type(field(label, place), money)
      await user.tab()
    },
  }
}
