import { toJpeg } from './camera'
import { PhoneFailure } from './phone-failure'

/**
 * What an element shows, as sharp as on the screen. The quality of the JPEG goes from 1 to 100. Throws when a picture in it
 * did not come, unless that is a decoration without an `alt`.
 */
export async function takeScreenshot(element: HTMLElement, quality = 100): Promise<Blob> {
  const { domToCanvas } = await import('modern-screenshot')
  let isWhole = true
  const placeholderImage = (image?: Element) => {
    isWhole &&= !image?.getAttribute('alt')
    return ''
  }
  const canvas = await domToCanvas(element, {
    scale: devicePixelRatio,
    backgroundColor: '#fff',
    fetch: { placeholderImage },
  })
  if (!isWhole) throw new PhoneFailure('missing')
  return toJpeg(canvas, quality)
}
