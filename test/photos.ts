import userEvent from '@testing-library/user-event'
import { vi } from 'vitest'

/** Answers the phone's camera or album, once the app has opened it, with photos of these names. */
export async function givePhotos(...names: string[]) {
  // Nothing is drawn here: every photo comes out as the same JPEG.
  const nothing = { fillRect() {}, drawImage() {} } as unknown as GPUCanvasContext
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(nothing)
  vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation(done =>
    done(new Blob(['photo'], { type: 'image/jpeg' })),
  )
  const input = await vi.waitFor(() => {
    const opened = document.querySelector<HTMLInputElement>('input[type=file]')
    if (!opened) throw new Error('Neither camera nor album is open')
    return opened
  })
  await userEvent.upload(
    input,
    names.map(name => new File([name], name, { type: 'image/jpeg' })),
  )
}
