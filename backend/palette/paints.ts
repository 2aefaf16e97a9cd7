// A colour is a text of six hexadecimal digits, without `#`.

const channels = (colour: string) => [0, 2, 4].map(start => parseInt(colour.slice(start, start + 2), 16))

export const rgbOf = (colour: string) => {
  const [red = 0, green = 0, blue = 0] = channels(colour)
  return { red, green, blue }
}

const fromChannels = (values: number[]) =>
  values.map(value => Math.round(value).toString(16).padStart(2, '0')).join('')

/** `share` is the part of the second colour, from 0 to 1. */
export function mixColours(first: string, second: string, share: number) {
  const other = channels(second)
  return fromChannels(channels(first).map((value, index) => value + (other[index]! - value) * share))
}

/** Returns the colour for a hue in degrees, and for a saturation and a lightness from 0 to 100. */
export function colourFromHue(hue: number, saturation: number, lightness: number) {
  const strength = (saturation / 100) * Math.min(lightness / 100, 1 - lightness / 100)
  return fromChannels(
    [0, 8, 4].map(start => {
      const at = (start + hue / 30) % 12
      return 255 * (lightness / 100 - strength * Math.max(-1, Math.min(at - 3, 9 - at, 1)))
    }),
  )
}
