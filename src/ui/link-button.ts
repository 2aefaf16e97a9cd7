/**
 * Returns the title and the web address of a link button in HTML from a server, or undefined if the element isn't in
 * one. The button's class holds "3DButton", the title, "3D效果" and the address.
 */
export function linkOfSurroundingButton(element: Element) {
  const button = element.closest('[class*="3DButton"]')
  if (!button) return undefined
  const [title = '', address = ''] = button.className.replace('3DButton', '').split('3D效果')
  return { title: title.trim() || '艺术漆', address: address.trim() }
}
