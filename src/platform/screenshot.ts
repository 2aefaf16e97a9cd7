import { toJpeg } from './camera'

/** What an element shows, as sharp as on the screen. The quality of the JPEG goes from 1 to 100. */
export async function takeScreenshot(element: HTMLElement, quality = 100): Promise<Blob> {
  const { domToCanvas } = await import('modern-screenshot')
  return toJpeg(await domToCanvas(element, { scale: devicePixelRatio, backgroundColor: '#fff' }), quality)
}
