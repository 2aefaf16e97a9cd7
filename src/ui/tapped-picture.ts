/** What PicturePreview.vue shows after a tap on a picture: all that stand with it, beginning there. */
export function tappedPicture({ target, currentTarget }: Event) {
  if (!(target instanceof HTMLImageElement)) return undefined
  const pictures = Array.from((currentTarget as Element).querySelectorAll('img'))
  return { pictures: pictures.map(({ src }) => src), start: pictures.indexOf(target) }
}
