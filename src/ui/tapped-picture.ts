/**
 * Returns the pictures around a tapped picture for `PicturePreview.vue`, which starts at the tapped one.
 * Returns undefined if the tap was beside the pictures.
 */
export function previewOfTappedPicture({ target, currentTarget }: Event) {
  if (!(target instanceof HTMLImageElement)) return undefined
  const pictures = Array.from((currentTarget as Element).querySelectorAll('img'))
  return { pictures: pictures.map(({ src }) => src), start: pictures.indexOf(target) }
}
