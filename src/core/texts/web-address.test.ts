/*
 * Builds links with `linkWithData` and reads them back through `openPage`, to show that the data
 * survives repeated encoding.
 */
import { expect, test } from 'vitest'
import { linkWithData } from './web-address'

/** Reads the data in a link like the pages outside the app do. */
const openPage = (address: string) => {
  // Every plain `&` is dropped here, so one within the data must still be escaped after this first
  // decoding.
  const query = decodeURI(address)
    .split('/shown')[1]!
    .replace(/&from=singlemessage|&|isappinstalled=0/g, '')
  return JSON.parse(decodeURI(query.slice('?dataInfo='.length)))
}

test.each([
  '100%纯棉 & 50%off#1+2',
  '%26%E6%BC%86%',
  `"引号" '单' \\u0026 \\\\ {a:1}?b=c/d`,
  '换行\n🎨 cut \ud83c',
])('the page behind a link reads the same text, however often it was encoded: %s', text => {
  const data = { text, id: 5 }
  const link = linkWithData('https://pages.test/shown', data)
  const marks = '&from=singlemessage&isappinstalled=0'
  // An address may arrive unchanged, encoded once or twice more, or normalized by `URL`.
  for (const address of [link, encodeURI(link), encodeURI(encodeURI(link)), new URL(link).href])
    expect(openPage(address + marks)).toEqual(data)
})
