import { brandInfo, intentDepositSku, type ProductLine } from '@/core/constants'
import { knownArtRights } from '@/core/feeds'
import { isOfWestvale } from '@/core/rules'

// The product lines of art paint, and how the states of its orders are called.

/** A line that goods belong to; "ALL" only stands for several of them in one order. */
export type ArtLine = Exclude<ProductLine, 'ALL'>

/** In the order in which their goods are listed, checked and sent. */
export const artLines: ArtLine[] = ['MV', 'QDR', 'SN', 'WV', 'YJ', 'ZP']

export const isArtLine = (code: string | undefined): code is ArtLine => artLines.includes(code as ArtLine)

const brandOf = (line: string | undefined) =>
  isArtLine(line) ? brandInfo[line.toLowerCase() as Lowercase<ArtLine>] : undefined

export const brandIdOf = (line: string | undefined) => brandOf(line)?.id

/** Empty for a line that this version of the app doesn't know yet. */
export const lineName = (line: string | undefined) => brandOf(line)?.name ?? ''

/** The line whose goods an order holds, or "ALL" for several of them, which it names joined by commas. */
export const lineOf = ({ companyFlag = '' }: { companyFlag?: string }) =>
  companyFlag.includes(',') ? 'ALL' : companyFlag

/** What an order of a line is called, or of several: "ALL". */
export const orderName = (line: string) =>
  Object.values(brandInfo).find(({ companyFlag }) => companyFlag === line)?.name

/** What an order is called by its lines; nothing before its effects are chosen. */
export const linesName = ([line, another]: ArtLine[]) =>
  another ? brandInfo.all.name : line && lineName(line)

const shortNames: Record<string, string> = {
  MV: '艺术漆',
  SN: '主题墙绘',
  WV: 'Westvale',
  YJ: '原浆',
  ZP: '找平',
}

/** What messages call a line; 公装艺术漆 has no short name. */
export const shortLineName = (line = '') => shortNames[line] ?? ''

/** The lines that the user sells, his own business first. */
export function linesOfUser(): ArtLine[] {
  const rights = knownArtRights()
  const offered: ArtLine[] = isOfWestvale() ? ['WV', 'SN', 'MV', 'QDR', 'YJ', 'ZP'] : artLines
  return offered.filter(line => rights?.[line] === line)
}

/** What stands for an intent order among the goods; without it the user takes no such orders. */
export const intentGoodsId = () => knownArtRights()?.[intentDepositSku] || ''

/** The states of an order from the first visit to the last payment. */
export const runningStates = {
  DISTRIBUTION: '待派基检',
  PENDING_INSPECTION: '基检中',
  PENDING_INSPECTION_COMPLETED: '收首款',
  NOT_CONSTRUCTION: '待派施工',
  UNDER_CONSTRUCTION: '施工中',
  COMPLETED: '收尾款',
}

const orderStates: Record<string, string> = {
  ...runningStates,
  FINISHED: '结案',
  CANCELED: '取消',
  TO_BE_CONFIRMED: '意向单',
  SUBMIT: '提交',
  REPAIRING: '修补中',
}

/** Of an order or a repair. */
export const artOrderStatusText = (status = '') => status && (orderStates[status] ?? '未知')

const proofingStates: Record<string, string> = {
  AUDIT_WAIT: '待审核',
  UNPAID: '待付款',
  TO_BE_CONFIRMED: '待确认',
  PROOFING: '打样中',
  FINISHED: '待领取',
  CLOSED: '已完成',
  CANCELED: '已取消',
  AUDIT_NO_PASSED: '驳回',
}

/** Of a request for sample boards. */
export const proofingStatusText = (status: string) => proofingStates[status] ?? ''
