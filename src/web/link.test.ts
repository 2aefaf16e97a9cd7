/*
 * Puts each link into the browser's address with `replaceState`, which loads no page, and checks
 * what `linkData` reads from there. The old address comes back after each test.
 */
import { afterEach, expect, test } from 'vitest'
import { linkWithData } from '@/core/texts/web-address'
import { linkData } from './link'

const before = location.href
afterEach(() => history.replaceState(null, '', before))

const data = { name: '50% "漆" & 刷子 #1+1', id: 7 }
/**
 * In the link that isn't encoded, neither "%" has two hex digits after it. `decodeText` must turn
 * both into "%25" first, or `decodeURIComponent` would throw.
 */
const older = '{"name":"100%棉, 50%","id":7}'

test.each([
  ['as the app sends it', linkWithData('/page', data), data],
  ['encoded by the share sheet', encodeURI(linkWithData('/page', data)), data],
  ['encoded once more', encodeURI(encodeURI(linkWithData('/page', data))), data],
  ['with the marks of WeChat', `${linkWithData('/page', data)}&from=singlemessage&isappinstalled=0`, data],
  ['with the code of its login', `${linkWithData('/page', data)}&code=0a&state=STATE`, data],
  ['in capitals', linkWithData('/page', data).replace('dataInfo', 'DATAINFO'), data],
  ['of a former version', `/page?dataInfo=${encodeURI(older)}`, JSON.parse(older)],
  ['of a former version, not encoded', `/page?dataInfo=${older}`, JSON.parse(older)],
  ['without data', '/page?other=1', undefined],
  ['torn', '/page?dataInfo={"name":"a', undefined],
])('a link %s', (_, link, expected) => {
  history.replaceState(null, '', link)
  expect(linkData()).toEqual(expected)
})
