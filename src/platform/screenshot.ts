import { toJpeg } from './camera'
import { PhoneFailure } from './phone-failure'

/**
 * What an element shows, as sharp as on the screen. The quality of the JPEG goes from 1 to 100. Throws when one of the
 * pictures in it did not come.
 */
export async function takeScreenshot(element: HTMLElement, quality = 100): Promise<Blob> {
  const { domToCanvas } = await import('modern-screenshot')
  let isWhole = true
  const placeholderImage = () => {
    isWhole = false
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
