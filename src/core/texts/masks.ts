import { settings } from '../app/settings'

// What hides a part of a phone number, a name or an order's number. The app loads this file before its first screen, and
// not the rest of `format.ts`.

export function maskedPhone(phone: string | undefined, mask = true) {
  const text = phone ?? ''
  return mask && text.length > 7 ? `${text.slice(0, 3)}****${text.slice(-4)}` : text
}

/** Masks only while the app talks to the test server. */
export const phoneMaskedInTraining = (phone: string | undefined) =>
  maskedPhone(phone, settings.serverUrl === settings.qdrServerUrlBeta)

/** A name of which only the last character can be read. */
export const maskedName = (name: string | undefined) => (name ?? '').replace(/.(?=.)/gsu, '*')

/** The number of an order or return as lists show it: its first five characters, and what follows the twentieth. */
export const shortenedNumber = (number = '') => `${number.slice(0, 5)}****${number.slice(20)}`
