/*
 * Checks which rights orderRights gives for an art paint order, depending on the signed-in user,
 * the order's status and facts, and the data that the screen was opened with. The order fixtures
 * are combined by orderOf, and rightsText condenses the result into one line, so that a table row
 * can state its expectation as plain text. The first table follows one user through several
 * statuses, the second takes a single status per row, and the last looks only at the requisitions
 * flag. The tests sign in before they ask for rights, because orderRights is not given the user as
 * an argument.
 */
import { expect, test } from 'vitest'
import type { User } from '@/core/user'
import { startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import type { ArtPaintOrder, DispatchKind, DispatchRecord } from '../order'
import { orderRights } from './actions'
import type { ArtOrderExtras } from './draft'

/**
 * Taken from the order type, so that a status which no longer exists there becomes a type error in
 * the tables below.
 */
type State = ArtPaintOrder['status']

/** The painter, 121, was sent to paint the walls. Another worker was sent for the mural. */
const record = (
  fwDispatchType: DispatchKind,
  companyFlag: 'MV' | 'SN',
  deliveryResult: DispatchRecord['deliveryResult'] = 'QUALIFIED',
): DispatchRecord => ({
  fwDispatchType,
  companyFlag,
  deliveryResult,
  constructorIds: companyFlag === 'MV' ? '1211,121' : '1',
})
/**
 * Gives four records, in this order: DISTRIBUTION for MV and SN, then DISPATCHED_WORKER for MV and
 * SN, each with the result QUALIFIED. The painter's id 121 stands second in the MV list, after
 * 1211, which starts with the same digits.
 */
const dispatches = (['DISTRIBUTION', 'DISPATCHED_WORKER'] as const).flatMap(kind => [
  record(kind, 'MV'),
  record(kind, 'SN'),
])

/**
 * The facts are spread last and replace whole fields. A row that sets fwDispatchedWorkerInfoDOList
 * therefore loses the four default records unless it spreads them in again, as repairs does. By
 * default the creator and the seller are user 1, so a row must name the signed-in user to make the
 * order his own.
 */
const orderOf = (status: State, facts: Partial<ArtPaintOrder> = {}): ArtPaintOrder => ({
  fwOrderNo: 'FW1',
  status,
  creatorId: 1,
  sellerId: 1,
  fwConstructInfoList: [
    { id: 1, companyFlag: 'MV' },
    { id: 2, companyFlag: 'SN' },
  ],
  fwDispatchedWorkerInfoDOList: dispatches,
  whetherConstructOfMV: true,
  ...facts,
})

/** Describes in one text the buttons, what the user may change, and the form for the work. */
function rightsText(order: ArtPaintOrder, opener: ArtOrderExtras = {}, from?: string) {
  const { buttons, effects, entriesOf, surcharges, dates, work } = orderRights(order, opener, from)
  // A line without open entries may give undefined and then adds nothing. Two open lines yield
  // "all+all", a single one yields "all".
  const entries = (['MV', 'SN'] as const).flatMap(line => entriesOf(line) ?? [])
  // The keys become the words of the text, in this order. Without open entries the computed key is
  // an empty string, but its value is 0, so it is dropped below. "both dates" depends on
  // dates.inspection alone, and "construction date" needs that to be closed, so the two never
  // appear together.
  const open = {
    effects,
    [entries.join('+')]: entries.length,
    surcharges,
    'both dates': dates.inspection,
    'construction date': dates.construction && !dates.inspection,
  }
  // Up to three parts: buttons, open fields, work form. Empty parts vanish together with their
  // separator: two buttons and one open date give "取消订单 付首款 | construction date", and a user
  // without any rights gives an empty string.
  return [
    buttons.map(({ text }) => text).join(' '),
    Object.entries(open)
      .flatMap(([name, isOpen]) => (isOpen ? name : []))
      .join(', '),
    work ? `${work.mode} ${work.lines.join()}` : '',
  ]
    .filter(Boolean)
    .join(' | ')
}

/**
 * The account to sign in with, plus what differs from the defaults. Only the second table passes
 * "from" on; in a row of the first table it would have no effect.
 */
interface Who {
  as: string
  user?: Partial<User>
  order?: Partial<ArtPaintOrder>
  opener?: ArtOrderExtras
  from?: string
}

const all = 'all+all'
/**
 * The order matters, because rows pick records by position: the first is the passed MV line, the
 * second the failed SN line. With both, the seller gets the button 确定施工; with slice(1), where MV
 * has no inspection yet, he does not.
 */
const inspected = [record('BASIC_INSPECTION', 'MV'), record('BASIC_INSPECTION', 'SN', 'UNQUALIFIED')]
/**
 * Only MV has a repair record. The painter can then report the repair of MV, while the
 * dispatcher's form still covers both lines and his button changes from 修补派工 to 修改修补派工.
 */
const repairs = { fwDispatchedWorkerInfoDOList: [record('REPAIR_WORKER', 'MV'), ...dispatches] }
/**
 * Rows that spread this in expect the extra button 取消本次支付 beside the one for paying. The const
 * assertion keeps the literal types, which would otherwise widen to string.
 */
const unpaid = { unpaidInfo: { status: 'UNPAID', orderNo: 'XS1', orderType: 'FIRST_ORDER' } } as const
/**
 * User 100 is the customer manager. One id is a number and the other a string, so these rows cover
 * both forms.
 */
const own = { creatorId: 100, sellerId: '100' }
const sellersWork = { ...own, sellerDispatch: true }

// Only the statuses listed in a row are checked. An empty string is an expectation too: the user
// may do nothing in that status.
test.each<[string, Who, Partial<Record<State, string>>]>([
  [
    'a customer manager with his own order',
    { as: 'seller', order: own },
    {
      DISTRIBUTION: `取消订单 更新效果 提交修改 | effects, ${all}, both dates`,
      PENDING_INSPECTION: `取消订单 更新效果 提交修改 | effects, ${all}, construction date`,
      PENDING_INSPECTION_COMPLETED: '取消订单 付首款 | construction date',
      NOT_CONSTRUCTION: '取消订单 | construction date',
      UNDER_CONSTRUCTION: '取消订单',
      COMPLETED: '付尾款',
      FINISHED: '',
      CANCELED: '',
    },
  ],
  [
    'a customer manager who does all the work of his order',
    { as: 'seller', order: sellersWork },
    {
      TO_BE_CONFIRMED: `取消订单 更新效果 提交修改 | effects, ${all}, both dates`,
      PENDING_INSPECTION: `取消订单 更新效果 提交基检 | effects, ${all}, surcharges, construction date | reportInspection MV,SN`,
      PENDING_INSPECTION_COMPLETED: '取消订单 提交修改 付首款 | surcharges, construction date',
      NOT_CONSTRUCTION: '取消订单 施工派工 | surcharges, construction date | dispatchWork MV,SN',
      UNDER_CONSTRUCTION: '取消订单 确定完工 | measures+measures, surcharges | reportWork MV,SN',
      COMPLETED: '提交修改 付尾款 | surcharges',
      FINISHED: '',
    },
  ],
  [
    'a dispatcher',
    { as: 'artcentre', opener: { configArtInfo: { dispatch_ALL: true } } },
    {
      DISTRIBUTION: '基检派工 | dispatchInspection MV,SN',
      PENDING_INSPECTION: '提交修改 | surcharges',
      PENDING_INSPECTION_COMPLETED: '',
      NOT_CONSTRUCTION: '施工派工 | surcharges | dispatchWork MV,SN',
      UNDER_CONSTRUCTION: '',
      COMPLETED: '修补派工 | dispatchRepair MV,SN',
      FINISHED: '修补派工 | dispatchRepair MV,SN',
      CANCELED: '',
    },
  ],
  [
    'a dispatcher who has created the order himself',
    { as: 'artcentre', opener: { configArtInfo: { dispatch_MV: true } }, order: { creatorId: 108 } },
    {
      DISTRIBUTION: `取消订单 更新效果 基检派工 | effects, ${all} | dispatchInspection MV,SN`,
      PENDING_INSPECTION: `取消订单 更新效果 提交修改 | effects, ${all}`,
      PENDING_INSPECTION_COMPLETED: '取消订单 付首款',
      NOT_CONSTRUCTION: '取消订单 施工派工 | dispatchWork MV,SN',
      UNDER_CONSTRUCTION: '取消订单',
      COMPLETED: '修补派工 付尾款 | dispatchRepair MV,SN',
    },
  ],
  [
    'a dispatcher with an order of the store whose effects he changes',
    { as: 'artcentre', order: { whetherDispatcher: true, storeName: 'WestvaleThornby店', storeId: 11289 } },
    {
      DISTRIBUTION: `更新效果 效果单改派 基检派工 | effects, ${all} | dispatchInspection MV,SN`,
      PENDING_INSPECTION: `更新效果 提交修改 | effects, ${all}, surcharges`,
    },
  ],
  [
    'a worker who was sent to the first line',
    { as: 'painter', opener: { parentTitle: '我的工单' } },
    {
      DISTRIBUTION: '',
      PENDING_INSPECTION: '提交基检 | all, surcharges | reportInspection MV',
      PENDING_INSPECTION_COMPLETED: '提交修改 | surcharges',
      NOT_CONSTRUCTION: '',
      UNDER_CONSTRUCTION: '确定完工 | all, surcharges | reportWork MV',
      COMPLETED: '提交修改 | surcharges',
      FINISHED: '',
    },
  ],
  [
    'a worker who was sent to repair',
    { as: 'painter', order: repairs },
    { COMPLETED: '修补完工 | reportRepair MV', FINISHED: '修补完工 | reportRepair MV' },
  ],
  [
    'a worker who was not sent',
    { as: 'muralist', order: { whetherConstructOfMV: false } },
    { PENDING_INSPECTION: '', UNDER_CONSTRUCTION: '', COMPLETED: '' },
  ],
  [
    'a dispatcher once repairs were dispatched',
    { as: 'artcentre', opener: { configArtInfo: { dispatch_ALL: true } }, order: repairs },
    { FINISHED: '修改修补派工 | dispatchRepair MV,SN' },
  ],
])('%s', async (_, { as, user, order, opener }, states) => {
  await startTestApp()
  await signInAs(as, user)
  // Object.keys returns plain strings, hence the cast. A row without an opener passes undefined,
  // for which rightsText uses its default, an empty object.
  const found = Object.keys(states).map(state => [state, rightsText(orderOf(state as State, order), opener)])
  // Comparing all statuses at once lets a failure show every status that differs, not just the
  // first.
  expect(Object.fromEntries(found)).toEqual(states)
})

// Covers cases that hinge on one fact. For example, a CHANGE_DISPATCHED_WORKER record for MV with
// worker 7, placed before the default records, takes all rights from the painter, while the same
// kind of record for SN leaves him his MV report.
test.each<[string, State, Who, string]>([
  [
    'an intent order',
    'TO_BE_CONFIRMED',
    { as: 'seller', order: { ...own, fwConstructInfoList: [{ id: 1, sku: 'XIAOGUO-DJ' }] } },
    '取消订单 更新效果 | both dates',
  ],
  [
    'a line that has failed, when all are inspected',
    'PENDING_INSPECTION',
    { as: 'seller', order: { ...own, fwDispatchedWorkerInfoDOList: inspected } },
    `取消订单 更新效果 提交修改 确定施工 | effects, ${all}, construction date`,
  ],
  [
    'a line that has failed where the seller inspects',
    'PENDING_INSPECTION',
    { as: 'seller', order: { ...sellersWork, fwDispatchedWorkerInfoDOList: inspected } },
    `取消订单 更新效果 确定施工 提交基检 | effects, ${all}, surcharges, construction date | reportInspection SN`,
  ],
  [
    'a line that has failed before the other is inspected',
    'PENDING_INSPECTION',
    { as: 'seller', order: { ...own, fwDispatchedWorkerInfoDOList: inspected.slice(1) } },
    `取消订单 更新效果 提交修改 | effects, ${all}, construction date`,
  ],
  [
    'a worker who has reported his line',
    'PENDING_INSPECTION',
    { as: 'painter', order: { fwDispatchedWorkerInfoDOList: [inspected[0]!, ...dispatches] } },
    '提交修改 | all, surcharges',
  ],
  [
    'a line on which somebody else works now',
    'UNDER_CONSTRUCTION',
    {
      as: 'painter',
      order: {
        fwDispatchedWorkerInfoDOList: [
          { ...record('CHANGE_DISPATCHED_WORKER', 'MV'), constructorIds: '7' },
          ...dispatches,
        ],
      },
    },
    '',
  ],
  [
    'the other line moved to another day',
    'UNDER_CONSTRUCTION',
    {
      as: 'painter',
      order: { fwDispatchedWorkerInfoDOList: [record('CHANGE_DISPATCHED_WORKER', 'SN'), ...dispatches] },
    },
    '确定完工 | all, surcharges | reportWork MV',
  ],
  [
    'a first payment that was left to finance',
    'PENDING_INSPECTION_COMPLETED',
    { as: 'seller', order: { ...sellersWork, ...unpaid } },
    '取消订单 取消本次支付 提交修改 付首款 | surcharges, construction date',
  ],
  [
    'a tail payment that was left to finance, for a dispatcher who pays',
    'COMPLETED',
    { as: 'artcentre', user: { number: 'ZZC001' }, order: { whetherDispatcher: true, ...unpaid } },
    '修补派工 取消本次支付 付尾款 | dispatchRepair MV,SN',
  ],
  [
    'the seller who does the work of an order that somebody else has created',
    'PENDING_INSPECTION',
    { as: 'seller', order: { ...sellersWork, creatorId: 1 } },
    `effects, ${all}`,
  ],
  [
    'a worker where the seller does the work',
    'PENDING_INSPECTION',
    { as: 'painter', order: { sellerDispatch: true } },
    '',
  ],
  [
    'a worker who looks at all orders',
    'PENDING_INSPECTION',
    { as: 'painter', opener: { parentTitle: '效果订单' } },
    'all',
  ],
  ['another customer manager', 'DISTRIBUTION', { as: 'seller' }, ''],
  ['a project manager with his own order', 'DISTRIBUTION', { as: 'foreman', order: { creatorId: 102 } }, ''],
  [
    'a project manager who pays',
    'COMPLETED',
    { as: 'foreman', order: { creatorId: 102 }, opener: { configArtInfo: { unpaidinfo: true } } },
    '付尾款',
  ],
  [
    'a design that was not handled yet',
    'DISTRIBUTION',
    {
      as: 'seller',
      order: own,
      from: 'artPaintOrderList',
      opener: { infoDic: { handleStatus: 'NOT_HANDLE' } },
    },
    '取消设计 已寄送',
  ],
  [
    'a design that was sent',
    'DISTRIBUTION',
    {
      as: 'seller',
      order: own,
      from: 'artPaintOrderList',
      opener: { infoDic: { handleStatus: 'SEND_FINISH' } },
    },
    '',
  ],
  [
    'an operations manager, who has no buttons at all',
    'DISTRIBUTION',
    { as: 'operations', order: { creatorId: 111 } },
    `effects, ${all}, both dates`,
  ],
])('%s: %s', async (_, state, { as, user, order, opener, from }, expected) => {
  await startTestApp()
  await signInAs(as, user)
  expect(rightsText(orderOf(state, order), opener, from)).toBe(expected)
})

// Each row ends with the expected flag. For the seller, having created the order is enough, but
// being its seller with sellerDispatch set is not. The same flag also turns the dispatcher's true
// into false, yet leaves the painter's true.
test.each<[string, Partial<ArtPaintOrder>, boolean]>([
  ['seller', { creatorId: 100 }, true],
  ['seller', { sellerId: 100, sellerDispatch: true }, false],
  ['artcentre', { whetherDispatcher: true }, true],
  ['artcentre', { whetherDispatcher: true, sellerDispatch: true }, false],
  ['painter', { sellerDispatch: true }, true],
])('materials that were taken for an order: %s, %o', async (as, facts, isSeen) => {
  await startTestApp()
  await signInAs(as)
  // The status stays fixed and the opener is empty, so only the user and the facts vary. The check
  // is strict: undefined would not pass for false.
  expect(orderRights(orderOf('UNDER_CONSTRUCTION', facts), {}).requisitions).toBe(isSeen)
})
