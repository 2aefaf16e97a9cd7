/*
 * Shows and changes the profile of the caller, whose data lives in three places: the person's
 * `user`, the `ProfileDetails` kept here by user id, and for members the customer book. One form
 * changes all of them. A new name, nickname or picture waits in the outbox until a button is
 * pressed there, whereas the customer manager, birthday, sex, ID number and profession change at
 * once. The review kept in the details also decides whether the name can be changed again.
 */
import type { ManagerBinding, ProfileInformation } from '../../src/account/profile/profile'
import { toDateParts, type DateParts } from '../../src/core/texts/dates'
import { cities, storeFields, findStore } from '../company/company'
import { saveUploadedPicture } from '../drawings'
import { addToOutbox } from '../outbox'
import { callerOf, type Person } from '../company/people'
import { sellers } from '../company/sellers'
import { changeCustomer, findIndividualCustomer, professionFields } from '../customers/book'
import { records, refuse, type Area, type Call, type World } from '../world'

// The users' profiles. The company must approve a new name or picture; the outbox has the buttons for this.

interface ProfileDetails {
  picUrl?: string
  nikeName?: string
  sex?: string
  birthday?: string
  idnumber?: string
  /**
   * Only the latest review, since a new one replaces it. Missing if the user never asked for a
   * change.
   */
  customerUpdateReviewDO?: Review
}

interface Review {
  /**
   * When the change was submitted. Approval alters only `status`, so the locked year counts from
   * here.
   */
  createTime: DateParts
  status: '审核中' | '通过' | '驳回'
}

const details = records(world => {
  const hundredDaysAgo = new Date(world.now().getTime() - 100 * 24 * 3600_000)
  return new Map<number, ProfileDetails>([
    [100, { customerUpdateReviewDO: { createTime: toDateParts(hundredDaysAgo), status: '通过' } }],
    [600, { nikeName: '阳光小院', sex: '男', birthday: '1988-05-20' }],
  ])
})

/**
 * Returns the live details, stored on first use, so callers can change them in place.
 */
export function profileDetails(world: World, { userId }: Person['user']) {
  const known = details(world).get(userId) ?? {}
  details(world).set(userId, known)
  return known
}

/** Returns a member's record in the stores' customer book. Undefined for staff. */
const customerRecord = (world: World, { type, userId }: Person['user']) =>
  type === undefined ? findIndividualCustomer(world, userId) : undefined

/** Members of Quendry's own stores may choose another customer manager. */
const mayChooseManager = ({ storeType }: Person['user']) => storeType === 'ZY'

/**
 * Locks the name, nickname and picture while a review is pending, and for one year after the
 * submission of an approved one. If submitted on 5 March 2026 and approved, they are open again
 * from the start of 5 March 2027. After a rejection, or with no review yet, nothing is locked.
 */
const isNameLocked = ({ customerUpdateReviewDO: last }: ProfileDetails, now: Date) => {
  if (last?.status !== '通过') return last?.status === '审核中'
  const { year, monthValue, dayOfMonth } = last.createTime
  // `monthValue` starts at 1, but the months of `Date` start at 0.
  return now < new Date(year + 1, monthValue - 1, dayOfMonth)
}

function submitProfileForReview(call: Call, person: Person) {
  const { world, fields, files } = call
  const own = profileDetails(world, person.user)
  const { name = person.user.name, nikeName = own.nikeName } = fields
  // A missing nickname equals an empty one. Returning early on no change lets a user save the
  // other fields of the form while the name is locked.
  const isSame = name === person.user.name && (nikeName || '') === (own.nikeName ?? '')
  if (isSame && !files.headPic) return
  if (isNameLocked(own, world.now())) refuse('头像、昵称、姓名现在不能修改！')
  const picUrl = files.headPic ? saveUploadedPicture(world, files.headPic) : own.picUrl
  const review: Review = { createTime: toDateParts(world.now()), status: '审核中' }
  own.customerUpdateReviewDO = review
  addToOutbox(world, `${person.user.name} 修改个人信息，姓名 ${name}，昵称 ${nikeName ?? ''}`, {
    // The buttons run later and use the values from the submission. Until approval, the profile
    // keeps the old name and picture.
    通过() {
      review.status = '通过'
      person.user.name = name
      Object.assign(own, { nikeName, picUrl })
    },
    驳回: () => void (review.status = '驳回'),
  })
}

/** Gives a member another customer manager. The member also moves to this manager's store. */
function changeManager({ world, fields }: Call, { user }: Person) {
  if (Number(fields.salesConsultId) === user.salesConsultId) return
  if (!mayChooseManager(user)) refuse('您不能修改客户经理！')
  const manager = sellers(world).find(({ empId }) => empId === Number(fields.salesConsultId))
  // The store in the form must be the manager's own, or the member would land in a store other
  // than the chosen one.
  if (!manager || manager.storeId !== Number(fields.storeId)) return refuse('客户经理不存在！')
  Object.assign(user, storeFields(manager.storeId), {
    salesConsultId: manager.empId,
    salesConsultName: manager.name,
    salesConsultPhone: manager.mobile,
  })
}

export const main: Area = server => {
  const person = ['userId', 'identityType']

  server.route('/app/user/setting/get/information', { fields: person }, (call): ProfileInformation => {
    const { user } = callerOf(call)
    return {
      name: user.name,
      cityName: cities.find(({ id }) => id === user.cityId)?.name,
      storeName: user.storeName,
      profession: customerRecord(call.world, user)?.profession,
      ...profileDetails(call.world, user),
    }
  })

  server.route(
    '/app/user/setting/storeSeller/get',
    { fields: [...person, 'cityId'] },
    (call): ManagerBinding => {
      const { user } = callerOf(call)
      return { isPassable: mayChooseManager(user), sellerId: user.salesConsultId, storeId: user.storeId }
    },
  )

  server.route('/app/user/setting/seller/get', { fields: [...person, 'storeId'] }, ({ world, fields }) =>
    sellers(world)
      .filter(({ storeId }) => storeId === Number(fields.storeId))
      .map(({ empId, name }) => ({ sellerId: empId, sellerName: name })),
  )

  // An empty `info` matches every name, and so lists all sellers of the city outside stores of
  // type `ZS`. A phone number must match in full.
  server.route(
    '/app/user/setting/getSellerNew',
    { fields: [...person, 'cityId', 'info'] },
    ({ world, fields: { cityId, info = '' } }) =>
      sellers(world).filter(
        ({ name, mobile, storeId }) =>
          findStore(storeId)?.type !== 'ZS' &&
          storeFields(storeId).cityId === Number(cityId) &&
          (name.includes(info) || mobile === info),
      ),
  )

  const own = ['IDNumber', 'storeId', 'salesConsultId', 'profession', 'birthday', 'sex?']
  server.route(
    '/app/user/setting/set/information',
    { fields: [...person, 'name?', 'nikeName?', ...own], takes: 'upload' },
    call => {
      const changed = callerOf(call)
      // Runs first: if the name is locked, `refuse` stops the call and none of the fields below
      // are saved.
      submitProfileForReview(call, changed)
      if (changed.user.type === undefined) changeManager(call, changed)
      const known = profileDetails(call.world, changed.user)
      // A form without `sex` keeps the known one.
      const { IDNumber: idnumber, birthday, sex = known.sex } = call.fields
      Object.assign(known, { idnumber, birthday, sex })
      const customer = customerRecord(call.world, changed.user)
      const chosen = call.fields.profession
      if (customer && chosen) changeCustomer(call.world, customer, professionFields(chosen))
    },
  )
}
