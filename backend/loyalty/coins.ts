/*
 * Keeps the coins of members as a list of changes and derives everything else from it: the
 * balance, the sign-in streak and totals, and the history. A daily sign-in is simply a change with
 * the remark 每日签到. Reads go through `changesOf`, which limits them to the member of the session,
 * and new changes enter through `changeCoins`. The list must stay sorted with the newest first,
 * because the check for today's sign-in looks at the first match only.
 */
import type {
  CoinChange as SentChange,
  CheckIn,
  CheckInTotals,
  CheckInsAnswer,
} from '../../src/loyalty/coins/coins'
import { pageOf, records, refuse, type Area, type Session, type World } from '../world'

// Coins (Quencoin). Members get one for each day on which they sign in (签到), and pay a part of their orders with them.

interface CoinChange {
  userId: number
  /** Milliseconds. */
  time: number
  /** Negative for spent coins. */
  quantity: number
  /**
   * More than a label: `signInsOf` recognises sign-ins by the exact text 每日签到.
   */
  remark: '每日签到' | '购物赠送' | '订单抵扣' | '取消订单返还'
}

const day = 86_400_000

/** The newest first. The balance of a member is the sum of the member's changes. */
const changes = records((world): CoinChange[] => {
  const change = (daysAgo: number, quantity = 1, remark: CoinChange['remark'] = '每日签到') => ({
    userId: 600,
    time: world.now().getTime() - daysAgo * day,
    quantity,
    remark,
  })
  // Sign-ins 1 to 5 and 8 to 26 days ago, 24 in all. The gap ends the streak at 5 days. With 10
  // coins spent and 22 received, the balance starts at 24 - 10 + 22 = 36.
  const signIns = [1, 2, 3, 4, 5, ...Array.from({ length: 19 }, (_, index) => 8 + index)]
  const others = [change(6, -10, '订单抵扣'), change(30, 22, '购物赠送')]
  return [...signIns.map(daysAgo => change(daysAgo)), ...others].toSorted(
    (one, other) => other.time - one.time,
  )
})

/**
 * Identities other than 6 have no coins, even if their id equals a member's. Their list is empty
 * and their balance 0.
 */
const changesOf = (world: World, { userId, identityType }: Session) =>
  identityType === 6 ? changes(world).filter(one => one.userId === userId) : []

export const coinBalance = (world: World, session: Session) =>
  changesOf(world, session).reduce((sum, { quantity }) => sum + quantity, 0)

export function changeCoins(
  world: World,
  { userId }: Session,
  quantity: number,
  remark: CoinChange['remark'],
) {
  // Added at the front, because the newest change must come first.
  changes(world).unshift({ userId, time: world.now().getTime(), quantity, remark })
}

const signInsOf = (world: World, session: Session) =>
  changesOf(world, session).filter(({ remark }) => remark === '每日签到')

/**
 * Names the calendar day in the server's time zone, so a new day begins at its midnight and not 24
 * hours after the last sign-in.
 */
const dayOf = (time: number) => new Date(time).toDateString()

export function canSignInToday(world: World, session: Session) {
  const [last] = signInsOf(world, session)
  return !last || dayOf(last.time) !== dayOf(world.now().getTime())
}

/** Counts the consecutive days with a sign-in, up to today or yesterday. */
function consecutiveDays(days: Set<string>, now: number) {
  // Starts from yesterday if today has no sign-in yet, so a streak does not drop to 0 each
  // midnight. With sign-ins 1 to 5 days ago the count is 5, and today's sign-in makes it 6.
  let time = days.has(dayOf(now)) ? now : now - day
  let count = 0
  for (; days.has(dayOf(time)); time -= day) count++
  return count
}

/** The changes that each tab of the coin history shows, by the position of the tab. */
const shownChanges: Record<string, (change: CoinChange) => boolean> = {
  1: () => true,
  2: ({ quantity }) => quantity >= 0,
  3: ({ quantity }) => quantity < 0,
}

export const main: Area = server => {
  server.route('/app/customer/sign', { fields: ['userId', 'identityType'] }, ({ world, session }) => {
    // `changesOf` shows nothing to other identities, so without this check `canSignInToday` would
    // let them sign in again and again.
    if (session.identityType !== 6 || session.userId === 1) refuse('您不能签到！')
    if (!canSignInToday(world, session)) refuse('您今天已经签到过了！')
    changeCoins(world, session, 1, '每日签到')
  })

  server.route(
    '/app/customer/sign/overview',
    { fields: ['cusId', 'identityType'] },
    ({ world, session }): CheckInTotals => {
      const signIns = signInsOf(world, session)
      const now = world.now()
      // The month alone would also match the same month of earlier years. The limit of 31 days
      // rules those out and still covers the longest month.
      const isThisMonth = ({ time }: CoinChange) =>
        new Date(time).getMonth() === now.getMonth() && now.getTime() - time < 31 * day
      return {
        canSign: canSignInToday(world, session),
        consecutiveSignDays: consecutiveDays(new Set(signIns.map(({ time }) => dayOf(time))), now.getTime()),
        monthlySignDays: signIns.filter(isThisMonth).length,
        totalSignDays: signIns.length,
        totalAwardsQty: signIns.reduce((sum, { quantity }) => sum + quantity, 0),
      }
    },
  )

  const paged = ['identityType', 'page', 'size']
  server.route(
    '/app/customer/sign/detail',
    { fields: ['cusId', ...paged] },
    ({ world, session, fields }): CheckInsAnswer => {
      const signIns = signInsOf(world, session).map(({ time }): CheckIn => ({ signTime: time }))
      const { list } = pageOf(signIns, fields, 'pages')
      // Counts pages over all sign-ins, not over the returned page: 24 sign-ins with a size of 10
      // give 3.
      return { data: list, totalPage: Math.ceil(signIns.length / Number(fields.size)) }
    },
  )

  server.route(
    '/app/quencoin/variation/list',
    { fields: ['userID', 'showType', ...paged] },
    ({ world, session, fields }) => {
      // An unknown tab is refused instead of being shown as an empty history.
      const isShown = shownChanges[fields.showType!] ?? refuse('类型错误')
      // `totalQuantity` is the present balance over all changes, so it is the same on every row
      // and in every tab.
      const list = changesOf(world, session)
        .filter(isShown)
        .map(({ time, quantity, remark }): SentChange => ({
          createTime: time,
          remark,
          variationQuantity: quantity,
          totalQuantity: coinBalance(world, session),
        }))
      return pageOf(list, fields, 'pages')
    },
  )
}
