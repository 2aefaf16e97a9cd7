import { withoutSpaces } from './text'

type Text = string | number | undefined

const searchable = (text: Text) => withoutSpaces(String(text ?? '')).toLowerCase()

/** Whether one of these texts holds the words, whatever their blanks and capitals. A record can lack any of them. */
export function holds(texts: Text[], words: string) {
  const wanted = searchable(words)
  return texts.some(text => searchable(text).includes(wanted))
}
