import { pickOptionIndex, toast, coverAppWhile } from '@/platform/dialogs'
import {
  downloadFile,
  findDownloadedFile,
  DocumentRefused,
  openFile,
  type RemoteFile,
} from '@/platform/downloads'
import { deleteFiles } from '@/platform/files'
import type { ClosableView } from '@/platform/use-view'
import { throwIfTokenExpired, Refusal, tokenSentNow, readWithFreshToken } from './request'

/**
 * Downloads a document that the back-end writes for the signed-in user, such as a bill. Renews the login if it has
 * expired.
 */
export const downloadDocument = (file: RemoteFile) =>
  readWithFreshToken(async () => {
    const sent = tokenSentNow()
    try {
      return await downloadFile(file, { method: 'POST', headers: { Authorization: sent.token } })
    } catch (failure) {
      if (!(failure instanceof DocumentRefused)) throw failure
      const { answer, message } = failure
      await throwIfTokenExpired(answer, sent)
      throw new Refusal({ ...answer, message: answer.message || message })
    }
  })

interface OfferedDocument {
  file: RemoteFile
  /** The name of the document in the menu: "PDF账单". */
  name: string
  /** Downloads the document and shows it. */
  download: () => Promise<unknown>
}

interface MenuOptions {
  /** What the user has deleted, for the message afterwards. Without this text, the menu offers nothing to delete. */
  deletes?: string
  /** Shows a downloaded document. The default is the phone's own viewer. */
  show?: (path: string) => Promise<unknown>
  /** More choices in the menu. */
  more?: { text: string; run: () => unknown }[]
}

/** Opens a menu to show or delete the documents on the phone, and to download the others. */
export async function openDocumentMenu(
  view: ClosableView,
  documents: OfferedDocument[],
  { deletes, show = openFile, more = [] }: MenuOptions,
) {
  const search = documents.map(async one => ({ ...one, path: await findDownloadedFile(one.file) }))
  const found = await coverAppWhile(Promise.all(search), '文件检测中...')
  const there = found.flatMap(({ name, path }) => (path ? [{ name, path }] : []))
  const steps = [
    ...there.map(({ name, path }) => ({
      text: `查看${name}`,
      run: () => coverAppWhile(show(path), '正在初始化文件...'),
    })),
    ...found
      .filter(({ path }) => !path)
      .map(({ name, download }) => ({ text: `下载${name}`, run: download })),
    ...(deletes
      ? there.map(({ name, path }) => ({ text: `删除${name}`, run: () => deleteDocument(path, deletes) }))
      : []),
    ...more,
  ]
  const chosen = await pickOptionIndex(steps.map(({ text }) => text))
  view.mustBeOpen()
  if (chosen !== undefined) await steps[chosen]!.run()
}

async function deleteDocument(path: string, name: string) {
  try {
    await coverAppWhile(deleteFiles(path), '正在删除文件...')
    toast(`${name}已删除!`)
  } catch {
    toast(`${name}删除失败!`)
  }
}
