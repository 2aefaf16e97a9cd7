/*
 * Builds the example proofing requests from a compact table of rows. exampleProofings gives each
 * row an age and a building site by its position, and exampleRequest expands it into a full
 * record. How far the status has come decides which times, makers, board numbers and payments the
 * record holds. The helpers at the end copy seller, customer and worker data from the other
 * example data of the same world. One further request is tied to an existing art order.
 */
import type { ArtLine } from '../../src/core/trade/art-lines'
import type { RequestFacts, RequestStatus } from '../../src/proofing/request'
import { artCustomerFields, siteFields } from '../artpaint/detail'
import { artOrderLine } from '../artpaint/lines'
import { artOrders } from '../artpaint/orders'
import type { ArtOrder } from '../artpaint/order'
import { exampleSites } from '../artpaint/seeds'
import { newSampleBoardNumber, newNumber } from '../numbers'
import { findUser } from '../company/people'
import { firstWorkerFields } from '../company/workers'
import { momentText, type Session, type World } from '../world'
import { proofingAmountDue, boardPrices } from './fees'
import type { Proofing } from './request'

// Example requests for sample boards.

const seller: Session = { userId: 100, identityType: 0 }
const boss: Session = { userId: 119, identityType: 0 }
const woman: Session = { userId: 4001, identityType: 6 }
const retail: Session = { userId: 4005, identityType: 6 }
const firm: Session = { userId: 102, identityType: 2 }

/**
 * A wish without a specification gets the flexible board of 290mm*420mm, the default in
 * exampleRequest.
 */
type Wish = [sku: string, colour: string, specification?: string]
const sand: Wish = ['MV1001', 'MV-12']
const stone: Wish = ['MV2001', 'MV-35', '600mm*800mm*13mm(雪弗板)']
const mural: Wish = ['SN1001', '青绿山水', '290mm*420mm(雪弗板)']

/**
 * There is no deliveryNumber here, and exampleRequest goes by that: it then fills in the addressee
 * but leaves the delivery address undefined.
 */
const inPerson = { deliveryType: '线下领取' } as const
const byCourier = { deliveryType: '自费快递', deliveryNumber: '顺丰速运SF1400000000001' } as const

/**
 * Each row holds creator, customer, status, wished boards and extra facts. The facts are spread
 * last into the base, so they override defaults such as isUrgent: false or the empty remark.
 */
const exampleRequests: [Session, Session, RequestStatus, Wish[], Partial<RequestFacts>?][] = [
  [seller, woman, 'AUDIT_WAIT', [sand, stone], { isUrgent: true, remark: '客户周末看样板' }],
  [seller, firm, 'AUDIT_WAIT', [stone]],
  [seller, woman, 'UNPAID', [sand, mural], { isUrgent: true }],
  [boss, woman, 'UNPAID', [sand, stone]],
  [seller, retail, 'TO_BE_CONFIRMED', [stone]],
  [seller, woman, 'PROOFING', [sand, mural], { isUrgent: true }],
  [seller, woman, 'FINISHED', [sand]],
  [seller, woman, 'FINISHED', [stone], byCourier],
  [seller, woman, 'CLOSED', [sand, mural], inPerson],
  [seller, firm, 'CLOSED', [sand], byCourier],
  [seller, woman, 'CANCELED', [mural]],
  [seller, retail, 'AUDIT_NO_PASSED', [sand, stone], { processRemark: '请补充客户的装修进度' }],
  [boss, woman, 'CLOSED', [stone], inPerson],
]

export function exampleProofings(world: World): Proofing[] {
  // The example orders must include one with exactly three lines in DISTRIBUTION. Without it,
  // reading tied.site below throws and no example request is made.
  const tied = artOrders(world).find(({ lines, status }) => lines.length === 3 && status === 'DISTRIBUTION')!
  // The second board shows the effect of a wall in the order, but in another colour.
  const proofed: Wish[] = [sand, ['MV2001', 'MV-40']]
  // Rows are 26 hours apart: the first is 3 hours old, the second 29 and the thirteenth 315. The
  // tied request is 400 hours old, so the result runs from newest to oldest. Further rows keep
  // that order only while they stay below 400 hours.
  return [
    ...exampleRequests.map((one, index) =>
      exampleRequest(world, 3 + index * 26, exampleSites[(index * 3) % exampleSites.length]!, ...one),
    ),
    exampleRequest(world, 400, tied.site, tied.creator, tied.customer, 'CLOSED', proofed, {
      ...inPerson,
      fwOrderNo: tied.number,
    }),
  ]
}

/**
 * The order is the progress of a request, and exampleRequest compares positions in it. CANCELED
 * and AUDIT_NO_PASSED are left out on purpose of the comparison: indexOf gives -1 for them, so
 * they reach none of the steps.
 */
const statusOrder: RequestStatus[] = [
  'AUDIT_WAIT',
  'UNPAID',
  'TO_BE_CONFIRMED',
  'PROOFING',
  'FINISHED',
  'CLOSED',
]

/**
 * Expands one row. The rest parameter has the tuple type of the table, so a row can be spread
 * straight into the call and a new column must be added in both places.
 */
function exampleRequest(
  world: World,
  hoursAgo: number,
  site: ArtOrder['site'],
  ...[creator, customer, status, wishes, facts]: (typeof exampleRequests)[number]
): Proofing {
  // All times count forward from this moment in milliseconds; after(1) is one hour after the
  // request was made.
  const begin = world.now().getTime() - hoursAgo * 3600_000
  const after = (hours: number) => momentText(begin + hours * 3600_000)
  // PROOFING gives 3, for example: the request has process, confirmation and construction times,
  // makers and a payment, but no finish time and no sample board numbers, which need 4.
  const step = statusOrder.indexOf(status)
  // The number is made before the record because the base and every board carry the same one.
  const proofingNo = newNumber(world, 'DY', begin)
  const request: Proofing = {
    base: {
      proofingNo,
      status,
      ...sellerFields(world, creator),
      ...customerFields(world, customer),
      ...siteFields({ site }),
      receiver: site.receiver,
      receiverPhone: site.receiverPhone,
      isUrgent: false,
      isPay: true,
      remark: '',
      createTime: after(0),
      processTime: step >= 1 || status === 'AUDIT_NO_PASSED' ? after(1) : undefined,
      confirmedTime: step >= 3 ? after(3) : undefined,
      constructTime: step >= 3 ? after(75).slice(0, 10) : undefined,
      finishTime: step >= 4 ? after(50) : undefined,
      ...(facts?.deliveryType && {
        addressee: site.receiver,
        addresseePhone: site.receiverPhone,
        deliveryAddress:
          facts.deliveryNumber &&
          `${site.deliveryCity}${site.deliveryCounty}${site.residenceName}${site.detailedAddress}`,
      }),
      ...facts,
    },
    creator,
    boards: wishes.map(([sku, colorNumber, specification = '290mm*420mm(柔性样板)']) => {
      // The specification also sets the prices through boardPrices, so a changed text can change
      // what the customer owes.
      const { gid, skuName, goodsPircture, companyFlag, styleNumber } = artOrderLine(world, undefined, {
        sku,
        colorNumber,
      })
      return {
        id: world.nextId(),
        gid,
        companyFlag: companyFlag!,
        sku,
        skuName,
        coverImageUri: goodsPircture,
        colorNumber,
        styleNumber,
        specification,
        ...boardPrices(specification),
        samplePlate: step >= 4 ? newSampleBoardNumber(world) : '',
        proofingNo,
        ...(step >= 3 && makerFor(companyFlag!)),
      }
    }),
    payments: [],
  }
  // proofingAmountDue takes the request itself, so the payment can only be added once the boards
  // and their prices are in place. Its time is a number of milliseconds, unlike the texts in the
  // base.
  if (step >= 2)
    request.payments.push({
      payType: 'WECHAT',
      amount: proofingAmountDue(request),
      time: begin + 2 * 3600_000,
    })
  return request
}

/**
 * Picks three fields by name, so that nothing else from the worker's record gets into the board.
 */
function makerFor(line: ArtLine) {
  const { constructorIds, constructorNames, constructorPhones } = firstWorkerFields(line)
  return { constructorIds, constructorNames, constructorPhones }
}

function sellerFields(world: World, creator: Session): Partial<RequestFacts> {
  // The creator must exist among the people of this world; for an unknown one the destructuring
  // throws.
  const { user } = findUser(world, creator)!
  return {
    storeId: user.storeId,
    storeName: user.storeName,
    structureCode: user.number,
    structureName: user.structureName,
    salesConsultId: user.userId,
    salesConsultName: user.name,
    salesConsultPhone: user.mobile,
  }
}

function customerFields(world: World, customer: Session): Partial<RequestFacts> {
  // The three fields taken out here are sent under other names. HY becomes MEMBER and LS becomes
  // RETAIL, while XZ and DZ stay as they are, and zsEmpName goes before customerName if there is
  // one.
  const { cusType, zsStoreId, zsStoreName, ...one } = artCustomerFields(world, { customer })
  return {
    customerId: one.customerId,
    customerName: one.zsEmpName ?? one.customerName,
    customerPhone: one.customerPhone,
    customerType: { HY: 'MEMBER', LS: 'RETAIL', XZ: 'XZ', DZ: 'DZ' }[cusType],
    customerStoreId: zsStoreId,
    customerStoreName: zsStoreName,
  }
}
