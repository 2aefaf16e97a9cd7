import DOMPurify from 'dompurify'
import { sandboxRights, validWebAddress } from '@/core/texts/web-address'
import { linkOfSurroundingButton } from './link-button'

/**
 * Returns HTML from a server without its dangerous parts. Paragraphs like "video|address" become video players. With
 * `browserOpensLinks`, the browser itself opens the links and link buttons, as on any web page.
 */
export function cleanHtml(html: string, pictureBase = '', browserOpensLinks = false) {
  const safe = DOMPurify.sanitize(html, {
    USE_PROFILES: { html: true },
    ADD_TAGS: ['iframe'],
    FORBID_TAGS: ['style', 'form', 'area'],
    RETURN_DOM_FRAGMENT: true,
  })
  const content = safe ?? new DocumentFragment()
  for (const picture of content.querySelectorAll('img')) {
    const source = picture.getAttribute('src') ?? ''
    if (!/^(https?|data):/i.test(source)) picture.src = pictureBase + source
    picture.loading = 'lazy'
    // Screen readers read this text. Without it, they would read the picture's address.
    picture.alt ||= '图片'
    if (picture.closest('p')) picture.removeAttribute('style')
  }
  for (const frame of content.querySelectorAll('iframe'))
    frame.replaceWith(videoPlayer(frame.getAttribute('src')))
  for (const paragraph of content.querySelectorAll('p')) {
    const [label, address] = paragraph.textContent.split('|')
    const video = label?.includes('video') && videoPlayer(address)
    if (video) paragraph.replaceChildren(video)
  }
  if (browserOpensLinks) makeLinksPlain(content)
  return content
}

function makeLinksPlain(content: DocumentFragment) {
  for (const link of content.querySelectorAll('a'))
    if (!validWebAddress(link.getAttribute('href'))) link.removeAttribute('href')
  for (const button of content.querySelectorAll('[class*="3DButton"]')) {
    const address = validWebAddress(linkOfSurroundingButton(button)?.address)
    if (!address) continue
    const link = document.createElement('a')
    link.href = address
    link.append(...button.childNodes)
    button.append(link)
  }
}

function videoPlayer(link: string | null | undefined) {
  const address = validWebAddress(link)
  if (!address) return ''
  const frame = document.createElement('iframe')
  frame.setAttribute('sandbox', sandboxRights(address))
  frame.allowFullscreen = true
  frame.src = address
  return frame
}
