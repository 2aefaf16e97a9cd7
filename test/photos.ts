import userEvent from '@testing-library/user-event'
import { vi } from 'vitest'

/** Waits until the app opens the camera or the album, and gives it photos with these names. */
export async function givePhotos(...names: string[]) {
  // The simulated browser draws nothing, so every photo becomes the same JPEG.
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
