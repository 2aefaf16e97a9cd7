import { regionNames } from '@/core/texts/cities'
import { outsideRefusal } from '@/core/server/outside-service'
import type { Page } from '@/core/server/request'
import * as amap from '@/maps/amap'
import type { Here } from '@/maps/here'
import { locateUser, locateUserOnAmap } from '@/maps/location'
import { placeAt, placesNear, searchMapRadius } from '@/maps/national-map'
import type { Point } from '@/maps/points'
import type { MapService } from '@/maps/services'

/** A place that a visit can be at. */
export interface NearPlace {
  name: string
  address: string
  point: Point
}

interface Around {
  point: Point
  keywords: string
  /** Where AMap looks alone; everywhere without it. */
  city?: string
}

interface Finder {
  /** Metres. */
  radius: number
  find: (around: Around, page: number) => Promise<Page<NearPlace>>
  /** Where the phone is. */
  locate: () => Promise<Here | undefined>
  /** The whole address of a place. Abroad the national service has none; with AMap the user chooses another place. */
  describe: (place: NearPlace) => Promise<Here | undefined>
}

/** Metres in which AMap looks. */
const amapRadius = 500

/** Each map service finds and writes places in its own way. */
export const finders: Record<MapService, Finder> = {
  national: {
    radius: searchMapRadius,
    find: ({ point, keywords }, page) => placesNear(point, keywords, page),
    locate: locateUser,
    async describe({ name, address, point }) {
      const found = await placeAt(point)
      if (!found.province) return undefined
      const { province, city } = found
      const region = regionNames(found).filter(
        part => part === province || (address && !address.includes(part)),
      )
      const addresses = found.poi === name ? found.addresses : [...region, address, name].join('')
      return { ...point, province, city, poi: name, addresses }
    },
  },
  amap: {
    radius: amapRadius,
    find: ({ point, keywords, city = '' }, page) =>
      amap.placesAround(point, { keywords, city, page, radius: amapRadius }),
    locate: locateUserOnAmap,
    async describe({ name, address, point }) {
      const found = await amap.addressAt(point)
      if (!found) throw outsideRefusal('选择的信息不全，请重试！')
      const { province, city, street, number } = found
      const addresses = [...regionNames(found), address || street + number].join('')
      return { ...point, province, city, poi: name, addresses }
    },
  },
}
