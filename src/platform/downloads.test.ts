/*
 * Runs the download functions against a phone made of maps: the mocked `Filesystem` writes to
 * `disk`, the stubbed `fetch` reads from `server` or `disk`, and `asked` records each request to
 * the server. Tests change `server`, `breaksOff` or the clock between calls, then compare what was
 * returned, kept and requested.
 */
import { Capacitor } from '@capacitor/core'
import { beforeEach, expect, test, vi } from 'vitest'
import { setNow } from '../../test/clock'
import { downloadFile, findDownloadedFile, openFile, readCachedPdf } from './downloads'

// Simulates a phone, which keeps its files when the app restarts.

const phone = vi.hoisted(() => ({
  disk: new Map<string, string>(),
  written: new Map<string, number>(),
  server: {} as Record<string, string>,
  asked: [] as string[],
  breaksOff: false,
  open: vi.fn(async () => {}),
}))

vi.mock('@capacitor/filesystem', () => ({
  Directory: { Data: 'DATA' },
  Filesystem: {
    mkdir: async () => {},
    async downloadFile({ url, path }: { url: string; path: string }) {
      phone.asked.push(url)
      // A broken download leaves its first three characters on the disk before it throws, "Mar" of
      // "March, whole", so a test can tell whether such a remnant is taken for the file.
      phone.disk.set(path, phone.server[url]!.slice(0, phone.breaksOff ? 3 : undefined))
      if (phone.breaksOff) throw new Error('No space left on device')
    },
    stat: async ({ path }: { path: string }) =>
      phone.disk.has(path)
        ? { type: 'file', size: phone.disk.get(path)!.length }
        : Promise.reject(new Error()),
    async rename({ from, to }: { from: string; to: string }) {
      phone.disk.set(to, phone.disk.get(from)!)
      phone.disk.delete(from)
    },
    async writeFile({ path, data }: { path: string; data: string }) {
      // The data arrives as base64 and is stored decoded, so that `fetch` can return it as it was.
      // A full disk keeps three characters here too.
      phone.disk.set(path, atob(data).slice(0, phone.breaksOff ? 3 : undefined))
      if (phone.breaksOff) throw new Error('No space left on device')
      // Comes after the throw, so a file written in part gets no time and `readdir` doesn't list
      // it. The time follows the clock that a test sets.
      phone.written.set(path, Date.now())
      return { uri: `file:///${path}` }
    },
    readdir: async ({ path: folder }: { path: string }) => ({
      files: [...phone.written]
        .filter(([path]) => path.startsWith(folder))
        .map(([path, mtime]) => ({ name: path.split('/').at(-1), mtime })),
    }),
    deleteFile: async ({ path }: { path: string }) => void phone.disk.delete(path),
    getUri: async ({ path }: { path: string }) => ({ uri: `file:///${path}` }),
  },
}))
vi.mock('@capacitor-community/file-opener', () => ({
  FileOpener: { open: phone.open },
}))

const march = { address: 'https://files.test/3/plan.pdf?v=1' }
const april = { address: 'https://files.test/4/plan.pdf?v=1' }

beforeEach(() => {
  phone.disk.clear()
  phone.asked.splice(0)
  phone.breaksOff = false
  phone.server = { [march.address]: 'March, whole', [april.address]: 'April, whole' }
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true)
  vi.stubGlobal('fetch', async (path: string) => {
    // Files on the phone are read through `fetch` as well; counting just `http` addresses keeps
    // those reads out of `asked`.
    if (path.startsWith('http')) phone.asked.push(path)
    return new Response(phone.server[path] ?? phone.disk.get(path.replace('file:///', '')))
  })
})

test('documents of one name stay apart, and each comes once, however many ask for it', async () => {
  // Both documents are called `plan.pdf` and differ only in their address. The two calls for March
  // overlap, and a third follows when the file is there: one request must serve them all.
  const [path] = await Promise.all([downloadFile(march), downloadFile(march), downloadFile(april)])
  expect(await downloadFile(march)).toBe(path)
  expect(phone.asked).toEqual([march.address, april.address])
  expect(phone.disk.get(path)).toBe('March, whole')
  expect(phone.disk.get((await findDownloadedFile(april))!)).toBe('April, whole')
  expect(path).toMatch(/\/plan\.pdf$/)
})

test('what has not wholly arrived is never found, and comes anew', async () => {
  phone.breaksOff = true
  await expect(downloadFile(march)).rejects.toThrow('下载失败!')
  // The remnant may still lie on the disk, but it must not be found under this address.
  expect(await findDownloadedFile(march)).toBeUndefined()
  phone.breaksOff = false
  expect(phone.disk.get(await downloadFile(march))).toBe('March, whole')
})

test('the words by which a server refuses a document are none', async () => {
  // The server's refusal arrives as an ordinary file. Its JSON must end up in the error's
  // `answer`, and nothing may stay on the disk.
  phone.server[march.address] = '{"code":-1,"message":"文件已过期"}'
  await expect(downloadFile(march)).rejects.toMatchObject({ answer: { message: '文件已过期' } })
  expect(phone.disk.size).toBe(0)
  // The path of this address has no file name.
  await expect(downloadFile({ address: 'https://files.test/' })).rejects.toThrow('文件下载地址异常')
})

test('a document opens by its kind, whatever its name; who has no viewer for it reads so', async () => {
  // The slash must vanish from the name, or it would make a folder. The ending in capitals must
  // still give the PDF type.
  const path = await downloadFile({ ...march, name: '一月/账单.PDF' })
  await openFile(path)
  expect(phone.open).toHaveBeenCalledWith({ filePath: `file:///${path}`, contentType: 'application/pdf' })
  expect(path).toMatch(/\/一月账单\.PDF$/)
  phone.open.mockRejectedValueOnce(new Error('Activity not found'))
  await expect(openFile(path)).rejects.toThrow('打开失败')
})

test('a document that many open again is loaded once a week, and a page in its place is not kept', async () => {
  const read = async () => new Response(await readCachedPdf(march.address)).text()
  // The first answer, "March, whole", doesn't begin like a PDF, so the next read must ask the
  // server again. That makes two requests; the third read is answered from the phone and still
  // gets the old text.
  await read()
  phone.server[march.address] = '%PDF-1.7 old'
  expect(await read()).toBe('%PDF-1.7 old')
  phone.server[march.address] = '%PDF-1.7 new'
  expect(await read()).toBe('%PDF-1.7 old')
  expect(phone.asked).toHaveLength(2)
  // Eight days are more than the week for which a copy counts.
  setNow(Date.now() + 8 * 24 * 3_600_000)
  expect(await read()).toBe('%PDF-1.7 new')
})

test('a document that a full phone can keep only in part is shown whole all the same, each time', async () => {
  phone.server[march.address] = '%PDF-1.7 whole'
  phone.breaksOff = true
  // The second round matters: it must not pick up the "%PD" that the first one left behind.
  for (let times = 0; times < 2; times++)
    expect(await new Response(await readCachedPdf(march.address)).text()).toBe('%PDF-1.7 whole')
})
