import { artLines, brandInfo, artLineTraits, type ArtLine } from '@/core/trade/art-lines'
import { intentDepositSku } from '@/core/trade/constants'
import { knownArtRights } from '@/core/server/feeds'
import { isWestvaleUser } from '@/core/rules'

// The names of product lines and order states, and the product lines that a user sells.

const wholeHouse = '全屋'

/** Empty if this version of the app doesn't know the product line. */
export const productLineName = (line: string | undefined) => artLineTraits(line).name ?? ''

/** Returns the product line of an order, or `ALL` if the order names several, joined by commas. */
export const productLineOrAll = ({ companyFlag = '' }: { companyFlag?: string }) =>
  companyFlag.includes(',') ? 'ALL' : companyFlag

/** Returns the name of a product line, or 全屋 for `ALL`. */
export const productLineOrAllName = (line: string) => (line === 'ALL' ? wholeHouse : artLineTraits(line).name)

/** Returns the name of an order's only product line, or 全屋 for several. Undefined until effects are chosen. */
export const lineOrWholeHouseName = ([line, another]: ArtLine[]) =>
  another ? wholeHouse : line && productLineName(line)

/** Returns the short name that messages use for a product line. 公装艺术漆 has none. */
export const shortProductLineName = (line = '') => artLineTraits(line).shortName ?? ''

/**
 * Whether the server uses this key for the goods of one level in a product line, such as `MV_A`. These goods have a
 * minimum charge of their own.
 */
export const isProductLineLevelKey = (key: string) =>
  artLines.some(line => brandInfo[line].leastCharge === 'byLevel' && key.includes(`${line}_`))

/** Companies of Westvale list their own product lines first. */
const linesOfCompany = () => (isWestvaleUser() ? [...new Set<ArtLine>(['WV', 'SN', ...artLines])] : artLines)

/** The company's own lines come first. */
export function linesSoldByUser(): ArtLine[] {
  const rights = knownArtRights()
  return linesOfCompany().filter(line => rights?.[line] === line)
}

/**
 * Returns the product lines that the shop lists: those that the user sells, or the company's if the user
 * sells none.
 */
export function shopProductLines(isDispatcher?: boolean): ArtLine[] {
  const own = linesSoldByUser()
  if (own.length) return own
  if (isWestvaleUser()) return linesOfCompany().filter(line => brandInfo[line].soldBy !== 'others')
  return artLines.filter(line => isDispatcher || brandInfo[line].soldBy !== 'westvale')
}

/**
 * Returns the goods id of the deposit that an intent order contains in place of effects. Empty if the user may not take
 * such orders.
 */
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

/** Returns the name of the state of an order or a repair. */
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

export const proofingStatusText = (status: string) => proofingStates[status] ?? ''
