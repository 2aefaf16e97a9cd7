import type { ColourCard } from '@/popups/notices/colours'
import type { Colour } from '../collection/records'

/** A colour in a grid or in a row of colours. */
export interface Swatch extends ColourCard {
  /** The address of a picture that shows the texture of art paint. */
  texture?: string
}

/**
 * Returns a CSS colour, or an empty text if a channel is no number: the browser would ignore a wrong colour and keep
 * the previous one.
 */
const paint = (...channels: (number | string | undefined)[]) =>
  channels.every(channel => /^\s*\d+\s*$/.test(String(channel))) ? `rgb(${channels.join(', ')})` : ''

export const swatchOf = (colour: Colour): Swatch => ({
  id: colour.id,
  cardName: colour.cardName ?? '',
  cardNumber: colour.cardNumber ?? '',
  backgroundColor: paint(colour.red, colour.green, colour.blue),
  texture: colour.cardSeriesCode === 'YSQXG01' ? colour.attribute1 : undefined,
})

/** Returns the colours that go well with a colour. The server sends them as one text. */
export const matchingSwatches = ({ attribute3 = '' }: Colour): Swatch[] =>
  attribute3.split('|').flatMap((entry, index) => {
    const values = entry.split(entry.includes(',') ? ',' : '，')
    const [cardName = '', cardNumber = '', red, green, blue] = values
    if (values.length === 5)
      return {
        id: `collocation-${index}`,
        cardName,
        cardNumber,
        backgroundColor: paint(red, green, blue),
      }
    if (entry) console.error(`Not a colour: ${entry}`)
    return []
  })
