import { openView } from '@/platform/views'

/** A painter who is booked through a store. */
export interface Craftsman {
  name: string
  portrait: string
  storeName: string
  sellerName: string
  storePhone: string
  /** Any level means that the craftsman is certified. */
  leveling: string
  workYears: string
  goodAtCraft: string
  goodAtType: string
  /** The addresses of pictures of the craftsman's certificates. */
  cerPicList: string[]
  /** The address of the first picture of each project. */
  caseThumbList: string[]
  caseList: CraftsmanProject[]
  /** The article of a project. Only the shared page of a single project needs it. */
  projectInfoDic?: object
}

export interface CraftsmanProject {
  /** The id of the project's article on the content server. */
  id: string
  date: string
  address: string
  craft: string
  materialType: string
  area: string
  goodsName: string
  picList: string[]
}

export const openCraftsmanProject = (infoDic: Craftsman, projetcIndex: number) =>
  openView({ view: 'page/craftsman/craftsmanProjectDetail', extrasobj: { infoDic, projetcIndex } })
