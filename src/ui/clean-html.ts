import DOMPurify from 'dompurify'
import { frameRights, webAddress } from '@/core/texts/web-address'
import { linkOfButton } from './link-button'

/**
 * What is safe of HTML from a server. Paragraphs of the form "video|address" become players. With `plainLinks` nobody has
 * to open its links and link buttons: they do so by themselves, as on any web page.
 */
export function cleanHtml(html: string, pictureBase = '', plainLinks = false) {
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
    // It can be tapped: whoever doesn't see it hears that it is there, and not its address.
    picture.alt ||= '图片'
    if (picture.closest('p')) picture.removeAttribute('style')
  }
  for (const frame of content.querySelectorAll('iframe')) frame.replaceWith(player(frame.getAttribute('src')))
  for (const paragraph of content.querySelectorAll('p')) {
    const [mark, address] = paragraph.textContent.split('|')
    const video = mark?.includes('video') && player(address)
    if (video) paragraph.replaceChildren(video)
  }
  if (plainLinks) makeLinksPlain(content)
  return content
}

function makeLinksPlain(content: DocumentFragment) {
  for (const link of content.querySelectorAll('a'))
    if (!webAddress(link.getAttribute('href'))) link.removeAttribute('href')
  for (const button of content.querySelectorAll('[class*="3DButton"]')) {
    const address = webAddress(linkOfButton(button)?.address)
    if (!address) continue
    const link = document.createElement('a')
    link.href = address
    link.append(...button.childNodes)
    button.append(link)
  }
}

function player(link: string | null | undefined) {
  const address = webAddress(link)
  if (!address) return ''
  const frame = document.createElement('iframe')
  frame.setAttribute('sandbox', frameRights(address))
  frame.allowFullscreen = true
  frame.src = address
  return frame
}
