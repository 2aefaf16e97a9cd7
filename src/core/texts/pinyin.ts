import { pinyin } from 'pinyin-pro'
import { withoutSpaces } from './format'

// The dictionary is large: import this module only when a list needs it, with `await import('@/core/texts/pinyin')`.

/** The lower-case letter under which a name stands in an index; a name that is not Chinese gives its first character. */
export function goPinyin(name = '') {
  const text = withoutSpaces(name)
  if (text.startsWith('重')) return 'c'
  const [first = ''] = pinyin(text, { pattern: 'first', toneType: 'none', type: 'array', surname: 'head' })
  return first.toLowerCase()
}
