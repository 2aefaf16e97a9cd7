/*
 * Keeps a list of photo orders that starts with examples, and serves the routes that list, show,
 * cancel and add them. An order starts as 未处理 and ends as either 已处理 or 已取消. An upload is stored
 * at the front of the list and puts a link in the outbox; following the link places a real order
 * and writes its number into the photo order. The routes and the link change the same stored
 * objects, so a new status shows up in the next list.
 */
import type { PhotoOrder } from '../../src/orders/photo/photo-orders'
import { saveUploadedPicture, drawingUrl } from '../drawings'
import { storeIdOf } from '../cart/material-list'
import { goodsCost, pricedLines } from '../checkout/entry'
import { newNumber } from '../numbers'
import { addToOutbox } from '../outbox'
import { callerOf, findUser } from '../company/people'
import {
  findById,
  pageOf,
  records,
  refuse,
  serverTimeText,
  type Area,
  type Call,
  type Session,
  type World,
} from '../world'
import { ordersOf, placeOrder } from './orders'

// Orders that users send as photos. Customer service chooses the goods; here, a link in the outbox does.

type StoredPhotoOrder = PhotoOrder & { owner: Session; status: '未处理' | '已处理' | '已取消' }

const member: Session = { userId: 600, identityType: 6 }
const foreman: Session = { userId: 102, identityType: 2 }
const worker: Session = { userId: 103, identityType: 3 }
const seller: Session = { userId: 100, identityType: 0 }

/**
 * The lists are filtered by owner and status but not sorted, so the entries of one owner with one
 * status must stand here with the newest first. The generated ones follow this too: they are 60,
 * 130, 200 and up to 830 hours old, with one to three pictures each.
 */
const earlier: [Session, StoredPhotoOrder['status'], hoursAgo: number, remark: string, pictures: number][] = [
  [member, '未处理', 3, '主卧墙面要浅灰色，其余按清单', 2],
  [seller, '未处理', 6, '客户手写料单，请先核对数量再回电', 3],
  [foreman, '未处理', 22, '', 1],
  [worker, '未处理', 27, '腻子粉要耐水的', 1],
  [member, '已处理', 210, '和上次一样的乳胶漆', 1],
  [foreman, '已处理', 250, '三楼两户的水电材料', 4],
  [worker, '已处理', 300, '', 2],
  ...Array.from({ length: 12 }, (_, at): (typeof earlier)[number] => [
    seller,
    '已处理',
    60 + at * 70,
    `工地${at + 1}号楼补料`,
    1 + (at % 3),
  ]),
]

const photoOrders = records((world): StoredPhotoOrder[] =>
  earlier.map(([owner, status, hoursAgo, remark, pictures]): StoredPhotoOrder => {
    // The example owners must exist as users, or building the list fails here.
    const { name: contactName, mobile: contactPhone } = findUser(world, owner)!.user
    // Only handled orders get a number, that of the owner's last order in `ordersOf`. The empty
    // object covers both a pending order and an owner without orders, and `orderNos` then stays
    // empty.
    const { orderNumber } = (status === '已处理' && ordersOf(world, owner).at(-1)) || {}
    // `newOrder` sets the status to 未处理, so the example's own status must come after the spread.
    return {
      ...newOrder(world, owner, hoursAgo),
      status,
      contactName,
      contactPhone,
      remark,
      picUrls: Array.from({ length: pictures }, (_, at) => drawingUrl('card', 'c9d2d8', `料单 ${at + 1}`)),
      orderNos: orderNumber ? [orderNumber] : [],
    }
  }),
)

/**
 * The age shifts both the creation time and the time from which the number is made, so the two
 * agree. For 3 hours, the number's time is 10,800,000 ms back.
 */
const newOrder = (world: World, owner: Session, hoursAgo = 0): StoredPhotoOrder => ({
  id: world.nextId(),
  owner,
  createTime: serverTimeText(world, hoursAgo),
  photoOrderNo: newNumber(world, 'PZ', world.now().getTime() - hoursAgo * 3_600_000),
  status: '未处理',
})

/**
 * Both ids must match, so a user with two identities sees separate orders for each. The details
 * and cancel routes search this list too, and so don't find the orders of others.
 */
const ownOrders = ({ world, session }: Call) =>
  photoOrders(world).filter(
    ({ owner }) => owner.userId === session.userId && owner.identityType === session.identityType,
  )

/** Places the order as customer service does after reading the photos. The user then pays it. */
function handlePhotoOrder(world: World, order: StoredPhotoOrder) {
  const { owner: creator } = order
  // The goods don't depend on the photos: the order gets two units of goods 1001.
  const goodsList = [{ id: 1001, qty: 2 }]
  const lines = pricedLines(world, { goodsList, productCouponList: null }, storeIdOf(world, creator))
  const total = goodsCost(lines)
  // Without freight or payments, the whole price of the goods remains to be paid. The photo order
  // changes only after this call, so it stays 未处理 if placing the order fails.
  const { orderNumber } = placeOrder(world, {
    status: 'UNPAID',
    creator,
    lines,
    delivery: { deliveryType: 'HOUSE_DELIVERY', receiver: order.contactName },
    costs: { freight: [] },
    total,
    amountPayable: total,
    payments: [],
  })
  Object.assign(order, { status: '已处理', orderNos: [orderNumber] })
}

export const main: Area = server => {
  const person = ['userId', 'identityType']

  // A cancelled order appears in neither list, but the details route still finds it by its id.
  for (const [path, status] of [
    ['/app/photoOrder/pending/list', '未处理'],
    ['/app/photoOrder/handled/list', '已处理'],
  ] as const)
    server.route(path, { fields: [...person, 'page', 'size'] }, call =>
      pageOf(
        ownOrders(call).filter(order => order.status === status),
        call.fields,
        'pages',
      ),
    )

  server.route('/app/photoOrder/details', { fields: [...person, 'id'] }, call =>
    findById(ownOrders(call), call.fields.id, '订单不存在！'),
  )

  server.route('/app/photoOrder/cancel', { fields: [...person, 'id'] }, call => {
    const order = findById(ownOrders(call), call.fields.id, '订单不存在！')
    // The outbox link remains after a cancellation. It checks the status itself and then does
    // nothing.
    if (order.status !== '未处理') refuse('订单已处理，不能取消！')
    order.status = '已取消'
  })

  const contact = ['cityId', 'contactName', 'contactPhone', 'remark']
  server.route('/app/photoOrder/add', { fields: [...person, ...contact], takes: 'upload' }, call => {
    const { world, session, files, fields } = call
    const { contactName, contactPhone, remark } = fields
    // The keys only give the number of files. The files are read under 0, 1, 2 and so on, so the
    // upload must number them from 0 without gaps.
    const pictures = Object.keys(files).map((_, at) => files[at])
    if (!pictures.length || pictures.length > 9) refuse('请上传1至9张图片！')
    if (!contactName || !contactPhone) refuse('请填写联系人信息！')
    // Pictures are saved only after the checks above, so a refused upload leaves none behind.
    const picUrls = pictures.map(picture => saveUploadedPicture(world, picture))
    const order: StoredPhotoOrder = {
      ...newOrder(world, session),
      contactName,
      contactPhone,
      remark,
      picUrls,
    }
    photoOrders(world).unshift(order)
    addToOutbox(
      world,
      `拍照下单 ${callerOf(call).user.name}，联系人 ${contactName} ${contactPhone}：${remark}`,
      {
        // The status is read when the link is followed, not when it is made. A second use, or a
        // use after a cancellation, places no order.
        录单: () => order.status === '未处理' && handlePhotoOrder(world, order),
      },
    )
  })
}
