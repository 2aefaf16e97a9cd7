/**
 * Where a button in HTML from a server leads. Its class holds "3DButton", a title, "3D效果" and the address of a web page.
 * Nothing unless the element is such a button, or stands in one.
 */
export function linkOfButton(element: Element) {
  const button = element.closest('[class*="3DButton"]')
  if (!button) return undefined
  const [title = '', address = ''] = button.className.replace('3DButton', '').split('3D效果')
  return { title: title.trim() || '艺术漆', address: address.trim() }
}
