import { choose, toast, whileWaiting } from '@/platform/dialogs'
import { downloadFile, findDownload, NoDocument, openFile, type RemoteFile } from '@/platform/downloads'
import { deleteFiles } from '@/platform/files'
import type { Chooser } from '@/platform/use-view'
import { checkToken, Refusal, sentNow, withFreshToken } from './request'

/** `downloadFile` for what the back-end writes for the signed-in user, like his bills. */
export const downloadDocument = (file: RemoteFile) =>
  withFreshToken(async () => {
    const sent = sentNow()
    try {
      return await downloadFile(file, { method: 'POST', headers: { Authorization: sent.token } })
    } catch (failure) {
      if (!(failure instanceof NoDocument)) throw failure
      const { answer, message } = failure
      await checkToken(answer, sent)
      throw new Refusal({ ...answer, message: answer.message || message })
    }
  })

interface Offered {
  file: RemoteFile
  /** What the menu calls it: "PDF账单". */
  name: string
  /** Gets the document, and shows it. */
  download: () => Promise<unknown>
}

interface Menu {
  /** What the user has deleted then. Without it there is nothing to delete. */
  deletes?: string
  /** Shows one that is there, in place of the phone's viewer alone. */
  show?: (path: string) => Promise<unknown>
  /** What else he can do. */
  more?: { text: string; run: () => unknown }[]
}

/** Lets the user look at the documents that he has, download the others, and delete them. */
export async function offerDocuments(
  view: Chooser,
  documents: Offered[],
  { deletes, show = openFile, more = [] }: Menu,
) {
  const search = documents.map(async one => ({ ...one, path: await findDownload(one.file) }))
  const found = await whileWaiting(Promise.all(search), '文件检测中...')
  const there = found.flatMap(({ name, path }) => (path ? [{ name, path }] : []))
  const steps = [
    ...there.map(({ name, path }) => ({
      text: `查看${name}`,
      run: () => whileWaiting(show(path), '正在初始化文件...'),
    })),
    ...found
      .filter(({ path }) => !path)
      .map(({ name, download }) => ({ text: `下载${name}`, run: download })),
    ...(deletes
      ? there.map(({ name, path }) => ({ text: `删除${name}`, run: () => remove(path, deletes) }))
      : []),
    ...more,
  ]
  const chosen = await choose(steps.map(({ text }) => text))
  view.mustBeOpen()
  if (chosen !== undefined) await steps[chosen]!.run()
}

async function remove(path: string, name: string) {
  try {
    await whileWaiting(deleteFiles(path), '正在删除文件...')
    toast(`${name}已删除!`)
  } catch {
    toast(`${name}删除失败!`)
  }
}
