import type { ColourCard } from '@/popups/notices/colours'
import type { Colour } from '../collection/records'

/** A colour as it is shown wherever there are several. */
export interface Swatch extends ColourCard {
  /** The address of a picture: art paint is more than a flat colour. */
  texture?: string
}

/** Empty where it can't be read: an element would ignore that, and keep the colour that it had before. */
const paint = (...channels: (number | string | undefined)[]) =>
  channels.every(channel => /^\s*\d+\s*$/.test(String(channel))) ? `rgb(${channels.join(', ')})` : ''

export const swatchOf = (colour: Colour): Swatch => ({
  id: colour.id,
  cardName: colour.cardName ?? '',
  cardNumber: colour.cardNumber ?? '',
  backgroundColor: paint(colour.red, colour.green, colour.blue),
  texture: colour.cardSeriesCode === 'YSQXG01' ? colour.attribute1 : undefined,
})

/** The colours that go with it. */
export const matchesOf = ({ attribute3 = '' }: Colour): Swatch[] =>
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
