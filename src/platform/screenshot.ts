import { toJpeg } from './camera'
import { PhoneFailure } from './phone-failure'

/**
 * Returns a picture of an element as a JPEG, as sharp as on the screen. `quality` is a number from 1 to 100. Throws if
 * a picture in the element is missing, unless it has no `alt` and is only decoration.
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
