import { regionNames } from '@/core/texts/cities'
import { Refusal, TransportFailure } from '@/core/server/request'
import { toast } from '@/platform/dialogs'
import { PhoneFailure } from '@/platform/phone-failure'
import { currentPosition, offerPositionSettings, type Position } from '@/platform/position'
import { addressAt, fromPhone } from './amap'
import type { Look } from './here'
import { placeAt, type Place } from './national-map'

export type { Place }

/** The phone's position; who does not allow it, or has switched it off, is offered the settings. */
export async function locatePhone(look?: Look): Promise<Position | undefined> {
  try {
    return await currentPosition(look)
  } catch (failure) {
    if (!(failure instanceof PhoneFailure)) throw failure
    // An Android phone tells when he comes back from there.
    if (look?.isQuiet || !(await offerPositionSettings(failure))) return undefined
    return locatePhone({ isQuiet: true })
  }
}

/** Where the user is; nothing when no position or no address could be had. */
export async function locateUser(look?: Look): Promise<(Position & Place) | undefined> {
  const position = await locatePhone(look)
  if (!position) return undefined
  try {
    return { ...position, ...(await placeAt(position)) }
  } catch (failure) {
    if (!(failure instanceof Refusal || failure instanceof TransportFailure)) throw failure
    if (failure instanceof Refusal && !look?.isQuiet) toast(failure.message)
    return undefined
  }
}

/** The same as AMap counts it, without the building in the address. Throws when the service does not answer. */
export async function locateUserOnAmap(look?: Look) {
  const position = await locatePhone(look)
  if (!position) return undefined
  const { accuracy, foundAt } = position
  const point = await fromPhone(position)
  const place = await addressAt(point)
  if (!place) return undefined
  const addresses = [...regionNames(place), place.street, place.number].join('')
  return { ...point, accuracy, foundAt, ...place, addresses }
}
