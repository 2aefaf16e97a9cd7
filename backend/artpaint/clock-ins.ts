/*
 * Takes the clock-ins of workers at a site and lists them again by order. `clockIn` checks the
 * caller, the order and the photos, then puts the new entry at the front of the order's
 * `clockIns`, and `listClockIns` reads that same array. Pictures are stored as text joined by
 * commas and get their full addresses only when they are listed. A last route sends the product
 * lines of an order.
 */
import { saveUploadedPicture, fullUrls } from '../drawings'
import { callerOf } from '../company/people'
import { matchesFilter, parseMoment, pageOf, refuse, type Area, type Call } from '../world'
import { findArtOrder } from './orders'

// Workers clock in at the site of an art-paint order, with photos.

/** Workers send `每日打卡` once a day, and the other kinds at single steps of the work. */
const clockInKinds = ['每日打卡', '日常上门', '遮蔽保护', '材料验收', '基检', '施工', '完工', '自检', '验收']

function clockIn(call: Call) {
  const { world, session, fields, files } = call
  const { fwOrderNo, signinTime, isSigninRange, workStatus = '', signinPosition = '', remarks = '' } = fields
  const order = findArtOrder(world, fwOrderNo)
  if (session.identityType !== 8) refuse('您没有打卡权限！')
  if (order.status === 'CANCELED') refuse('该效果单已取消，不能打卡！')
  if (isSigninRange !== '1') refuse('您当前在打卡范围外，不能打卡！')
  if (!clockInKinds.includes(workStatus)) refuse('请选择拍照节点！')
  const time = parseMoment(signinTime)
  if (!time || !signinPosition) return refuse('打卡信息不完整！')
  // The upload must name its files file0, file1 and so on, in that order and without gaps. For
  // example, file0 followed by file2 is refused, because the second has to be file1.
  const names = Object.keys(files)
  if (!names.length || names.length > 6 || names.some((name, place) => name !== `file${place}`))
    refuse('请上传1到6张照片！')
  const { name, mobile } = callerOf(call).user
  // Pictures are saved only after every check has passed, so a refused clock-in leaves no pictures
  // behind.
  const signinImgUrl = Object.values(files)
    .map(file => saveUploadedPicture(world, file))
    .join()
  const filed = { workStatus, signinTime: time, name, mobile, signinPosition, remarks, signinImgUrl }
  // Added at the front, because the list is kept newest first and is sent without sorting.
  order.clockIns.unshift(filed)
  return undefined
}

function listClockIns({ world, fields }: Call) {
  // The app sometimes asks without an order, and then expects no list.
  if (!fields.fwOrderNo) return undefined
  const { clockIns } = findArtOrder(world, fields.fwOrderNo)
  const found = clockIns.filter(({ workStatus }) => matchesFilter(fields.workStatus, workStatus))
  return pageOf(
    found.map(({ signinImgUrl, ...filed }) => ({ ...filed, signinImgUrl: fullUrls(signinImgUrl) })),
    fields,
    'total',
  )
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const one = [...who, 'fwOrderNo']
  const clocked = ['signinTime', 'isSigninRange', 'workStatus', 'signinPosition', 'remarks']
  server.route('/app/artLacquer/punchClock', { fields: [...one, ...clocked], takes: 'upload' }, clockIn)
  // A request without fwOrderNo may carry only the two user fields. The handler then answers
  // without a list.
  server.route(
    '/app/artLacquer/findFwPunchClockInfo',
    { fields: sent => ('fwOrderNo' in sent ? [...one, 'page', 'size', 'workStatus?'] : who) },
    listClockIns,
  )
  server.route('/app/artLacquer/get/constructInfo', { fields: one }, ({ world, fields }) =>
    findArtOrder(world, fields.fwOrderNo).lines.map(({ skuName, companyFlag, styleNumber, area }) => ({
      skuName,
      companyFlag,
      styleNumber,
      area,
    })),
  )
}
