import { offerAppSettings } from '@/platform/permissions'
import { PhoneFailure } from '@/platform/phone-failure'
import { currentPosition, type Position } from '@/platform/position'
import { download } from '@/platform/transfer'
import { settings } from './settings'

/** The national map service; its answers name a place by these fields. */
const server = import.meta.env.VITE_MAP || `${location.origin}/servers/services/map`
const key = import.meta.env.VITE_MAP_KEY || ''

export interface Place {
  province: string
  city: string
  county: string
  /** Street and number. */
  address: string
}

/** Where the user is; nothing when no position or no address could be had. */
export async function locateUser(): Promise<(Position & Place) | undefined> {
  try {
    const position = await currentPosition()
    const place = await placeAt(position)
    return place && { ...position, ...place }
  } catch (failure) {
    if (!(failure instanceof PhoneFailure)) throw failure
    if (failure.reason === 'refused') await offerAppSettings('您还没有开启定位权限')
    return undefined
  }
}

async function placeAt({ longitude, latitude }: Position): Promise<Place | undefined> {
  const postStr = JSON.stringify({ lon: longitude, lat: latitude, ver: 1 })
  const query = new URLSearchParams({ postStr, type: 'geocode', tk: key })
  const answer = await download(`${server}/geocoder?${query}`, { timeout: settings.isTimeOut })
  const reply = answer && (await new Response(answer).json().catch(() => undefined))
  return reply?.result?.addressComponent
}
