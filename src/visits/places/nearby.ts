import { regionNames } from '@/core/texts/cities'
import { outsideServiceRefusal } from '@/core/server/outside-service'
import type { ListPage } from '@/core/server/request'
import { findAmapAddressAt, searchAmapPlacesNear } from '@/maps/amap'
import type { UserLocation } from '@/maps/here'
import { locateUser, locateUserOnAmap } from '@/maps/location'
import { findAddressAt, searchPlacesNear, nationalSearchRadius } from '@/maps/national-map'
import type { Point } from '@/maps/points'
import type { MapService } from '@/maps/services'

export interface NearbyPlace {
  name: string
  address: string
  point: Point
}

interface NearbySearch {
  point: Point
  keywords: string
  /** AMap searches only in this city. Without a city, it searches everywhere. */
  city?: string
}

interface PlaceFinder {
  /** The distance in metres within which `find` searches. */
  radius: number
  find: (around: NearbySearch, page: number) => Promise<ListPage<NearbyPlace>>
  locate: () => Promise<UserLocation | undefined>
  /**
   * Returns the position and full address of a place. Some places have no address, for example abroad. The national
   * service then returns nothing, and the app uses the phone's position. AMap throws, and the user chooses another
   * place.
   */
  describe: (place: NearbyPlace) => Promise<UserLocation | undefined>
}

/** In metres. */
const amapSearchRadius = 500

export const placeFinders: Record<MapService, PlaceFinder> = {
  national: {
    radius: nationalSearchRadius,
    find: ({ point, keywords }, page) => searchPlacesNear(point, keywords, page),
    locate: locateUser,
    async describe({ name, address, point }) {
      const found = await findAddressAt(point)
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
    radius: amapSearchRadius,
    find: ({ point, keywords, city = '' }, page) =>
      searchAmapPlacesNear(point, { keywords, city, page, radius: amapSearchRadius }),
    locate: locateUserOnAmap,
    async describe({ name, address, point }) {
      const found = await findAmapAddressAt(point)
      if (!found) throw outsideServiceRefusal('选择的信息不全，请重试！')
      const { province, city, street, number } = found
      const addresses = [...regionNames(found), address || street + number].join('')
      return { ...point, province, city, poi: name, addresses }
    },
  },
}
