import { store } from '@/platform/store'
import type { Region } from './regions'

const cities: Record<string, [province: string, city: string]> = {
  1: ['四川省', '成都市'],
  2: ['河南省', '郑州市'],
  3: ['重庆市', '重庆市'],
  4: ['四川省', '泸州市'],
  5: ['四川省', '南充市'],
  6: ['四川省', '绵阳市'],
  7: ['四川省', '德阳市'],
  8: ['四川省', '宜宾市'],
}

/** The city that the user belongs to; empty where the app doesn't know it by name. */
export function homeRegion(): Region {
  const [province, city] = cities[store.get('userCity') ?? ''] ?? ['', '']
  return { province, city, county: '' }
}
