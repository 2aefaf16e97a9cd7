/*
 * Stores new requests for sample boards and shows each person the requests in which they have a
 * role. Creating checks the fields, then the people and the site, then each board, and puts the
 * result at the front of the shared list in AUDIT_WAIT. Listing filters that same list without
 * sorting it, so the newest stay first, and adds the fees through proofingFacts.
 */
import type { Board, ListedRequest, RequestFacts } from '../../src/proofing/request'
import { artCustomerFields, siteFields } from '../artpaint/detail'
import { findArtOrder, mustBeEditable } from '../artpaint/orders'
import { isDesignFee, wallEffects } from '../company/effects'
import { newNumber } from '../numbers'
import { addressText } from '../orders/records'
import { callerOf, type Person } from '../company/people'
import { checkFields, matchesFilter, pageOf, refuse, serverTimeText, type Area, type Call } from '../world'
import { boardPrices } from './fees'
import { sampleBoardNumbers, proofings } from './records'
import type { Proofing } from './request'
import { proofingRoles } from './roles'
import { proofingFacts } from './detail'

// Creates and lists requests for sample boards.

const infoFields =
  'storeId storeName structureCode structureName salesConsultId salesConsultName salesConsultPhone? customerId ' +
  'customerName? customerPhone? customerType? customerStoreId? customerStoreName? deliveryType receiver? receiverPhone? ' +
  'deliveryProvince? deliveryCity? deliveryCounty? deliveryStreet? residenceName? detailedAddress? ownerName? ownerPhone? ' +
  'isUrgent isPay desireConstructTime remark fwOrderNo?'
/**
 * The app may send prices and has to send samplePlate, but createRequest takes neither over.
 */
const goodsFields =
  'gid sku skuName colorNumber samplePlate coverImageUri? retailPrice? urgentPrice settlementPrice? styleNumber? specification'

function createRequest(call: Call) {
  const { world, session, fields } = call
  const info = JSON.parse(fields.baseInfo!) as RequestFacts
  const goods = JSON.parse(fields.goodsInfo!) as Board[]
  checkFields('baseInfo', info, infoFields.split(' '))
  for (const one of goods) checkFields('goodsInfo', one, goodsFields.split(' '))
  checkPeople(call, info)
  if (!goods.length) refuse('请选择效果商品！')
  const proofingNo = newNumber(world, 'DY')
  // The new request is built completely before unshift runs, so a refused board leaves the list
  // unchanged. Number, status and time stand after the spread and therefore win over fields of the
  // same name in it.
  proofings(world).unshift({
    base: { ...info, proofingNo, status: 'AUDIT_WAIT', createTime: serverTimeText(world) },
    creator: session,
    boards: goods.map(({ gid, sku, skuName, colorNumber, coverImageUri, styleNumber, specification }) => {
      // The app can send gid as text, such as '7001', while the ids of effects are numbers.
      const effect = wallEffects.find(({ id }) => id === Number(gid))
      // The sku must fit the effect as well, so that a board can't combine the id of one product
      // with the code of another.
      if (!effect || effect.sku !== sku || isDesignFee(effect)) return refuse(`【${skuName}】不是效果商品！`)
      if (!colorNumber) refuse('请输入色号！')
      // Id, line and prices come from the backend's own data. A board of '600mm*800mm*13mm(雪弗板)'
      // is stored with 60 and 80 for urgency, whatever prices were sent.
      return {
        id: world.nextId(),
        gid: effect.id,
        companyFlag: effect.line,
        sku,
        skuName,
        coverImageUri,
        colorNumber,
        styleNumber,
        specification,
        ...boardPrices(specification),
        samplePlate: '',
        proofingNo,
      }
    }),
    payments: [],
  })
  return { proofingNo } satisfies Partial<RequestFacts>
}

/**
 * Refuses a request in another seller's name. If the request belongs to an order, the customer and the site must be
 * those of the order.
 */
function checkPeople(call: Call, info: RequestFacts) {
  const { world, session } = call
  const { user } = callerOf(call)
  // Ids may be numbers or text, so both sides are compared as text.
  if (String(info.salesConsultId) !== String(user.userId) || String(info.storeId) !== String(user.storeId))
    refuse('客户经理信息错误！')
  if (!info.customerId || !info.customerName) refuse('请选择顾客！')
  if (!info.receiver || !info.receiverPhone || !info.deliveryCity || !info.detailedAddress)
    refuse('请选择打样工地地址！')
  // Type and firm must agree in both directions: 'XZ' without customerStoreId is refused, and so
  // is 'MEMBER' with one.
  const isFirm = info.customerType === 'XZ' || info.customerType === 'DZ'
  if (isFirm !== Boolean(info.customerStoreId)) refuse('装饰公司信息错误！')
  // Without an order there is nothing to compare, and the checks above suffice.
  if (!info.fwOrderNo) return
  const order = mustBeEditable(findArtOrder(world, info.fwOrderNo), session)
  const isSame =
    String(artCustomerFields(world, order).customerId) === String(info.customerId) &&
    siteFields(order).detailedAddress === info.detailedAddress
  if (!isSame) refuse('顾客或工地与效果单不符！')
  // Boards without a number don't count here; numbers that the order's own lines name do.
  if (sampleBoardNumbers(world, order).length) refuse('此效果单已打样，请选择其它未打样效果单！')
}

// List of requests

/** Returns whether the person has any role in a request. The list shows only these requests. */
const isInvolved = (person: Person, request: Proofing) =>
  Object.values(proofingRoles(person, request)).some(Boolean)

function listRequests(call: Call) {
  const { world, fields } = call
  const { status, keywords = '', type = '' } = fields
  const person = callerOf(call)
  // Types 1 and 3 give the same list. Type 2 differs only in that it demands the dispatcher's
  // position.
  if (!['1', '2', '3'].includes(type)) refuse('查询类型错误！')
  if (type === '2' && person.user.positionType !== 'JFZX_DDY') refuse('未开通调度权限！')
  // Paging comes last, because it has to work on the requests that remain after status, role and
  // keywords. Empty keywords match every request.
  const found = proofings(world)
    .filter(request => matchesFilter(status, request.base.status) && isInvolved(person, request))
    .filter(request => searchableText(request).includes(keywords.toLowerCase()))
    .map((request): ListedRequest => ({ ...proofingFacts(request), goodsInfoList: request.boards }))
  return pageOf(found, fields, 'total')
}

/**
 * Joins everything searchable into one lower-case text, so 'mv1001' finds the sku 'MV1001'.
 * Missing values become empty in the join and can't be found as the word 'undefined'.
 */
function searchableText({ base, boards }: Proofing) {
  const customer = [base.customerName, base.customerPhone, base.customerStoreName]
  const seller = [base.salesConsultName, base.storeName]
  const address = addressText(base)
  const goods = boards.flatMap(({ sku, skuName, samplePlate }) => [sku, skuName, samplePlate])
  return [base.proofingNo, base.fwOrderNo, ...customer, ...seller, address, ...goods].join(' ').toLowerCase()
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  server.route('/app/fwProofing/create', { fields: [...who, 'baseInfo', 'goodsInfo'] }, createRequest)
  server.route(
    '/app/fwProofing/page/condition',
    { fields: [...who, 'page', 'size', 'status', 'type', 'keywords?'] },
    listRequests,
  )
}
