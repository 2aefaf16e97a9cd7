import { settings } from '../app/settings'

// These functions hide a part of a phone number, a name or an order's number. The app loads this file before its first
// screen, and the rest of `format.ts` later.

export function maskedPhone(phone: string | undefined, mask = true) {
  const text = phone ?? ''
  return mask && text.length > 7 ? `${text.slice(0, 3)}****${text.slice(-4)}` : text
}

export const phoneMaskedOnTestServer = (phone: string | undefined) =>
  maskedPhone(phone, settings.serverUrl === settings.testServerUrl)

/** Hides all characters of a name but the last. */
export const maskedName = (name: string | undefined) => (name ?? '').replace(/.(?=.)/gsu, '*')

/** Masks the number of an order or a return. */
export const maskedOrderNumber = (number = '') => `${number.slice(0, 5)}****${number.slice(20)}`
