import { regionNames } from '@/core/texts/cities'
import { Refusal, TransportFailure } from '@/core/server/request'
import { toast } from '@/platform/dialogs'
import { PhoneFailure } from '@/platform/phone-failure'
import { currentPosition, offerPositionSettings, type Position } from '@/platform/position'
import { findAmapAddressAt, convertToAmapPoint } from './amap'
import type { LocateOptions } from './here'
import { findAddressAt, type PointAddress } from './national-map'

export type { PointAddress }

/**
 * Returns the phone's position. Offers the phone's settings if the user has refused the position or switched it off.
 */
export async function locatePhone(options?: LocateOptions): Promise<Position | undefined> {
  try {
    return await currentPosition(options)
  } catch (failure) {
    if (!(failure instanceof PhoneFailure)) throw failure
    // On Android, the app continues here when the user comes back from the phone's settings.
    if (options?.isQuiet || !(await offerPositionSettings(failure))) return undefined
    return locatePhone({ isQuiet: true })
  }
}

/** Returns the phone's position with its address. Returns nothing if the position or the address can't be found. */
export async function locateUser(options?: LocateOptions): Promise<(Position & PointAddress) | undefined> {
  const position = await locatePhone(options)
  if (!position) return undefined
  try {
    return { ...position, ...(await findAddressAt(position)) }
  } catch (failure) {
    if (!(failure instanceof Refusal || failure instanceof TransportFailure)) throw failure
    if (failure instanceof Refusal && !options?.isQuiet) toast(failure.message)
    return undefined
  }
}

/**
 * Returns the phone's position and address as AMap defines them. The address leaves out the building. Throws if AMap
 * doesn't answer.
 */
export async function locateUserOnAmap(options?: LocateOptions) {
  const position = await locatePhone(options)
  if (!position) return undefined
  const { accuracy, foundAt } = position
  const point = await convertToAmapPoint(position)
  const place = await findAmapAddressAt(point)
  if (!place) return undefined
  const addresses = [...regionNames(place), place.street, place.number].join('')
  return { ...point, accuracy, foundAt, ...place, addresses }
}
