import { toJpeg } from './camera'

/** What an element shows, as sharp as on the screen. */
export async function takeScreenshot(element: HTMLElement): Promise<Blob> {
  const { domToCanvas } = await import('modern-screenshot')
  return toJpeg(await domToCanvas(element, { scale: devicePixelRatio, backgroundColor: '#fff' }), 100)
}
