/*
 * Exercises the in-memory storage that a browser gets: the tests save small blobs under the app's
 * own paths, delete some and read all of them back, with a rejected read counting as `gone`. The
 * stored files outlast a test, so each test saves under paths of its own.
 */
import { expect, test } from 'vitest'
import { fileAddress } from './file-address'
import { deleteUnsentPictures, tryToDeleteFiles, readFile, saveFile, savePictureInApp } from './files'

const file = (text: string) => new Blob([text], { type: 'image/jpeg' })
const text = (path: string) =>
  readFile(path).then(
    found => found.text(),
    () => 'gone',
  )

test('a deletion takes the file, or the folder with all it holds, and nothing beside it', async () => {
  // `_doc/updates/c` begins with the same letters as the deleted folder. It stays because folder
  // contents are matched with a slash at the end, as `_doc/update/`.
  const paths = ['_doc/update/a', '_doc/update/deep/b', '_doc/updates/c', '_downloads/d']
  for (const path of paths) await saveFile(path, file(path))
  const left = () => Promise.all(paths.map(text))

  await tryToDeleteFiles('_doc/update')
  expect(await left()).toEqual(['gone', 'gone', '_doc/updates/c', '_downloads/d'])
  // A path with `..` and a web address aren't the app's own, so both calls return without
  // deleting. `_doc/` is valid and takes `_doc/updates/c`.
  await tryToDeleteFiles('_doc/../_downloads/d')
  await tryToDeleteFiles('https://example.com/d')
  await tryToDeleteFiles('_doc/')
  expect(await left()).toEqual(['gone', 'gone', 'gone', '_downloads/d'])
})

test('a new start clears pictures that were never sent, and keeps what was downloaded', async () => {
  const picture = await savePictureInApp(file('receipt'), '../POS 1')
  expect(picture).toMatch(/^_doc\/pictures\/\w+\/\.\.POS 1\.jpg$/)
  expect(await savePictureInApp(file('another'), '../POS 1')).not.toBe(picture)
  expect(fileAddress(picture)).toMatch(/^blob:/)
  await saveFile('_doc/downloads/bill.pdf', file('bill'))

  await deleteUnsentPictures()
  expect(await text(picture)).toBe('gone')
  expect(await text('_doc/downloads/bill.pdf')).toBe('bill')
})
