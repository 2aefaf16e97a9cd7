/*
 * Checks both sides of the brightness limit, 140, and a background that isn't a hex colour.
 */
import { expect, test } from 'vitest'
import { textColourOn } from './document-card'

// The brightness is about 174, 192 and 86; the CSS variable can't be parsed and counts as 0.
test.each([
  ['#ffa500', '#333'],
  ['#c0c0c0', '#333'],
  ['#b62d29', undefined],
  ['var(--van-green)', undefined],
])('words on %s can be read', (ground, words) => expect(textColourOn(ground)).toBe(words))
