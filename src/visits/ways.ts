/** How the user visits. On the spot he proves it with a photo, which says so. */
export const ways = {
  工地: '工地拜访',
  上门: '上门拜访',
  到店: '到店拜访',
  电话: undefined,
  微信: undefined,
} as const
export type Way = keyof typeof ways
export const isOnSpot = (way: string | undefined) => Boolean(ways[way as Way])
