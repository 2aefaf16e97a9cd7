/** The kinds of visits, with the text for the photo. Visits by phone or WeChat have no photo and no text. */
export const visitWays = {
  工地: '工地拜访',
  上门: '上门拜访',
  到店: '到店拜访',
  电话: undefined,
  微信: undefined,
} as const
export type VisitWay = keyof typeof visitWays
export const isVisitInPerson = (way: string | undefined) => Boolean(visitWays[way as VisitWay])
