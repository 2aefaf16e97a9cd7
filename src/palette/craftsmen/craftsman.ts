import { openview } from '@/platform/views'

/** A painter who is booked through a store. */
export interface Craftsman {
  name: string
  portrait: string
  storeName: string
  sellerName: string
  storePhone: string
  /** Whoever has a level is certified. */
  leveling: string
  workYears: string
  goodAtCraft: string
  goodAtType: string
  /** Pictures of his certificates. */
  cerPicList: string[]
  /** The first picture of each project. */
  caseThumbList: string[]
  caseList: Project[]
  /** For the shared page of a single project: its article. */
  projectInfoDic?: object
}

export interface Project {
  /** Its article on the content server. */
  id: string
  date: string
  address: string
  craft: string
  materialType: string
  area: string
  goodsName: string
  picList: string[]
}

export const openProject = (infoDic: Craftsman, projetcIndex: number) =>
  openview({ view: 'page/craftsman/craftsmanProjectDetail', extrasobj: { infoDic, projetcIndex } })
