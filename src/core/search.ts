// What a search finds in a list that is there. A record can lack any of its texts, and a code can have come as a number.

type Text = string | number | undefined

const plain = (text: Text) => String(text ?? '')

export const holds = (texts: Text[], words: string) => texts.some(text => plain(text).includes(words))

/** For goods, which are found whatever the capitals. */
export const holdsInAnyCase = (texts: Text[], words: string) =>
  texts.some(text => plain(text).toLowerCase().includes(words.toLowerCase()))
