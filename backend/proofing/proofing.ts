import type { Board, ListedRequest, RequestFacts } from '../../src/proofing/request'
import { customerOf, siteOf } from '../artpaint/detail'
import { findArtOrder, mayChange } from '../artpaint/orders'
import { isDesignFee, wallEffects } from '../company/effects'
import { newNumber } from '../numbers'
import { addressOf } from '../orders/records'
import { callerOf, type Person } from '../company/people'
import { checkFields, isAmong, pageOf, refuse, timeText, type Area, type Call } from '../world'
import { pricesOf } from './fees'
import { platesOf, proofings } from './records'
import type { Proofing } from './request'
import { rolesOf } from './roles'
import { baseInfo } from './detail'

// Requests for sample boards: how they are made, and their lists.

const infoFields =
  'storeId storeName structureCode structureName salesConsultId salesConsultName salesConsultPhone? customerId ' +
  'customerName? customerPhone? customerType? customerStoreId? customerStoreName? deliveryType receiver? receiverPhone? ' +
  'deliveryProvince? deliveryCity? deliveryCounty? deliveryStreet? residenceName? detailedAddress? ownerName? ownerPhone? ' +
  'isUrgent isPay desireConstructTime remark fwOrderNo?'
const goodsFields =
  'gid sku skuName colorNumber samplePlate coverImageUri? retailPrice? urgentPrice settlementPrice? styleNumber? specification'

function create(call: Call) {
  const { world, session, fields } = call
  const info = JSON.parse(fields.baseInfo!) as RequestFacts
  const goods = JSON.parse(fields.goodsInfo!) as Board[]
  checkFields('baseInfo', info, infoFields.split(' '))
  for (const one of goods) checkFields('goodsInfo', one, goodsFields.split(' '))
  checkPeople(call, info)
  if (!goods.length) refuse('请选择效果商品！')
  const proofingNo = newNumber(world, 'DY')
  proofings(world).unshift({
    base: { ...info, proofingNo, status: 'AUDIT_WAIT', createTime: timeText(world) },
    creator: session,
    boards: goods.map(({ gid, sku, skuName, colorNumber, coverImageUri, styleNumber, specification }) => {
      const effect = wallEffects.find(({ id }) => id === Number(gid))
      if (!effect || effect.sku !== sku || isDesignFee(effect)) return refuse(`【${skuName}】不是效果商品！`)
      if (!colorNumber) refuse('请输入色号！')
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
        ...pricesOf(specification),
        samplePlate: '',
        proofingNo,
      }
    }),
    payments: [],
  })
  return { proofingNo } satisfies Partial<RequestFacts>
}

/** The seller asks for himself; a customer and a site that come from an order are that order's. */
function checkPeople(call: Call, info: RequestFacts) {
  const { world, session } = call
  const { user } = callerOf(call)
  if (String(info.salesConsultId) !== String(user.userId) || String(info.storeId) !== String(user.storeId))
    refuse('客户经理信息错误！')
  if (!info.customerId || !info.customerName) refuse('请选择顾客！')
  if (!info.receiver || !info.receiverPhone || !info.deliveryCity || !info.detailedAddress)
    refuse('请选择打样工地地址！')
  const isFirm = info.customerType === 'XZ' || info.customerType === 'DZ'
  if (isFirm !== Boolean(info.customerStoreId)) refuse('装饰公司信息错误！')
  if (!info.fwOrderNo) return
  const order = mayChange(findArtOrder(world, info.fwOrderNo), session)
  const isSame =
    String(customerOf(world, order).customerId) === String(info.customerId) &&
    siteOf(order).detailedAddress === info.detailedAddress
  if (!isSame) refuse('顾客或工地与效果单不符！')
  if (platesOf(world, order).length) refuse('此效果单已打样，请选择其它未打样效果单！')
}

// The list

/** Whoever has a part in a request finds it in his list. */
const concerns = (person: Person, request: Proofing) => Object.values(rolesOf(person, request)).some(Boolean)

function list(call: Call) {
  const { world, fields } = call
  const { status, keywords = '', type = '' } = fields
  const person = callerOf(call)
  if (!['1', '2', '3'].includes(type)) refuse('查询类型错误！')
  if (type === '2' && person.user.positionType !== 'JFZX_DDY') refuse('未开通调度权限！')
  const found = proofings(world)
    .filter(request => isAmong(status, request.base.status) && concerns(person, request))
    .filter(request => textOf(request).includes(keywords.toLowerCase()))
    .map((request): ListedRequest => ({ ...baseInfo(request), goodsInfoList: request.boards }))
  return pageOf(found, fields, 'total')
}

/** What a search looks at. */
function textOf({ base, boards }: Proofing) {
  const customer = [base.customerName, base.customerPhone, base.customerStoreName]
  const seller = [base.salesConsultName, base.storeName]
  const address = addressOf(base)
  const goods = boards.flatMap(({ sku, skuName, samplePlate }) => [sku, skuName, samplePlate])
  return [base.proofingNo, base.fwOrderNo, ...customer, ...seller, address, ...goods].join(' ').toLowerCase()
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  server.route('/app/fwProofing/create', { fields: [...who, 'baseInfo', 'goodsInfo'] }, create)
  server.route(
    '/app/fwProofing/page/condition',
    { fields: [...who, 'page', 'size', 'status', 'type', 'keywords?'] },
    list,
  )
}
