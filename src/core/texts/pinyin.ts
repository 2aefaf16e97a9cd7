import { pinyin } from 'pinyin-pro'
import { withoutSpaces } from './format'

// The dictionary is large: import this module only when a list needs it, with `await import('@/core/texts/pinyin')`.

/**
 * Returns the lower-case letter under which a name stands in an index: the first one of its pinyin. For a name that
 * isn't Chinese, this is its first character.
 */
export function indexLetter(name = '') {
  const text = withoutSpaces(name)
  if (text.startsWith('重')) return 'c'
  const [first = ''] = pinyin(text, { pattern: 'first', toneType: 'none', type: 'array', surname: 'head' })
  return first.toLowerCase()
}
