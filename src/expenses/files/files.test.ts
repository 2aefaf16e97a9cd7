/*
 * Tests how the files of saved records are opened and deleted, on the detail page of a claim and
 * in the form of a draft. The browser functions that open a file are spied on, so a test can read
 * the text of what was opened. Menus and messages are read from the lists that the dialogs module
 * keeps.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { choices, dismissDialog, toasts } from '@/platform/dialogs'

let app: Awaited<ReturnType<typeof startTestApp>>
beforeEach(async () => (app = await startTestApp()))

/**
 * The id contains the record's number, so two claims opened in the same kind of view stay apart.
 */
const open = (view: string, auditId: number, opener = {}) =>
  app.open({ view: `page/Audit/${view}`, id: `${view}${auditId}`, extrasobj: { auditId, ...opener } })
const choose = async (text: string) => app.user.click(await screen.findByText(text))

test('each claim has an invoice of its own; one that is deleted can be had again', async () => {
  // Still makes real URLs, and records each blob together with the URL it got.
  const kept = vi.spyOn(URL, 'createObjectURL')
  // Keeps the browser from following the link, but records which link was clicked.
  const shown = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue()
  /** Returns the text of the file that was opened last. */
  const textShown = () => {
    const { href } = shown.mock.contexts.at(-1) as HTMLAnchorElement
    // The link only has a URL. The call that returned the same URL is the one that got the blob.
    const at = kept.mock.results.findIndex(({ value }) => value === href)
    return (kept.mock.calls[at]![0] as Blob).text()
  }
  await signInAs('region')
  for (const id of [8201, 8202]) {
    const page = await open('reimbursementDetails', id, { isAudit: true })
    const file = await page.findByText('invoice.pdf')
    await app.user.click(file)
    await app.user.click(await screen.findByText(/^(查看|下载)文件$/))
    // Repeats until the newest file is the right one, as the link of the claim before can still be
    // the last at first.
    await vi.waitFor(async () => expect(await textShown()).toContain(`(${id} `))

    await app.user.click(file)
    await choose('删除文件')
    await screen.findByText('文件已删除!')
    // Removes this message, because the next file shows the same one.
    toasts.splice(0)
    await app.user.click(file)
    // The menu offers the download again, which shows that the deleted file is back.
    await screen.findByText('下载文件')
    dismissDialog()
  }
})

test('the form of a draft shows three of its files, and deletes none', async () => {
  await signInAs('seller')
  const form = await open('createActivity', 8110)
  await form.findByText('已保存文件')
  expect(form.queryByText(/请在“Quendry后台”操作/)).toBeNull()
  const names = form.getAllByText(/^\w+\.(doc|xls|pdf|txt)$/).map(({ textContent }) => textContent)
  expect(names).toEqual(['plan.doc', 'budget.xls', 'contract.pdf'])
  await app.user.click(form.getByText('plan.doc'))
  // Rejects while there is no menu, so that `waitFor` tries again.
  const { options } = await vi.waitFor(() => choices[0] ?? Promise.reject(new Error('No menu')))
  // Compares the whole list, so an entry for deleting would make the test fail.
  expect(options).toEqual([expect.stringMatching(/^(查看|下载)文件$/), '分享文件'])
})
