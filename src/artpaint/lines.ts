import { artLines, brandInfo, traitsOf, type ArtLine } from '@/core/trade/art-lines'
import { intentDepositSku } from '@/core/trade/constants'
import { knownArtRights } from '@/core/server/feeds'
import { isOfWestvale } from '@/core/rules'

// What the product lines of art paint and the states of its orders are called, and who sells which line.

const wholeHouse = '全屋'

/** Empty for a line that this version of the app doesn't know yet. */
export const lineName = (line: string | undefined) => traitsOf(line).name ?? ''

/** The line whose goods an order holds, or "ALL" for several of them, which it names joined by commas. */
export const lineOf = ({ companyFlag = '' }: { companyFlag?: string }) =>
  companyFlag.includes(',') ? 'ALL' : companyFlag

/** What an order of a line is called, or of several: "ALL". */
export const orderName = (line: string) => (line === 'ALL' ? wholeHouse : traitsOf(line).name)

/** What an order is called by its lines; nothing before its effects are chosen. */
export const linesName = ([line, another]: ArtLine[]) => (another ? wholeHouse : line && lineName(line))

/** What messages call a line; 公装艺术漆 has no short name. */
export const shortLineName = (line = '') => traitsOf(line).shortName ?? ''

/** Whether what the server has under a key is for one level of a line, like "MV_A". */
export const isOfLevel = (key: string) =>
  artLines.some(line => brandInfo[line].leastCharge === 'byLevel' && key.includes(`${line}_`))

/** Westvale's companies begin with their own business. */
const linesHere = () => (isOfWestvale() ? [...new Set<ArtLine>(['WV', 'SN', ...artLines])] : artLines)

/** The lines that the user sells, his own business first. */
export function linesOfUser(): ArtLine[] {
  const rights = knownArtRights()
  return linesHere().filter(line => rights?.[line] === line)
}

/** The lines that the store lists: what the user sells, or all where he sells none. */
export function offeredLines(isDispatcher?: boolean): ArtLine[] {
  const own = linesOfUser()
  if (own.length) return own
  if (isOfWestvale()) return linesHere().filter(line => brandInfo[line].soldBy !== 'others')
  return artLines.filter(line => isDispatcher || brandInfo[line].soldBy !== 'westvale')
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
