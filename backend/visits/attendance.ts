/*
 * Records when sales staff clock in and lists it for them. Examples and new entries share one
 * list, in which addClockIn puts the latest at the front and listClockIns shows callers only their
 * own. A workStatus of 3 stands for a clock-in outside the store; 1 and 2 are those in the store.
 */
import type { ClockIn as SentClockIn } from '../../src/visits/clock-ins'
import { callerOf } from '../company/people'
import { saveUploadedPicture, drawingUrl, fullUrl } from '../drawings'
import { dayText, parseMoment, pageOf, records, refuse, type Area, type Call, type World } from '../world'

// The clock-ins of sales staff, when they come to work and when they leave.

type ClockIn = Required<SentClockIn> & { userId: number }

const hour = 3_600_000

/** The newest first. */
const clockIns = records(world => exampleClockIns(world, 100))

/** Makes clock-ins for the last 13 days, one of them outside the store. Today has none yet. */
function exampleClockIns(world: World, userId: number): ClockIn[] {
  // Midnight at the start of today, in local time and as milliseconds.
  const today = new Date(world.now()).setHours(0, 0, 0, 0)
  // The time is in hours with decimals: day 1 with 18.1 is yesterday at 18:06. Three ids are set
  // aside for each day, so index must stay between 0 and 2 to keep them unique.
  const clockIn = (day: number, time: number, workStatus: number, index: number): ClockIn => ({
    id: 5000 - day * 3 - index,
    userId,
    signinTime: today - (day * 24 - time) * hour,
    workStatus,
    isSigninRange: workStatus < 3,
    signinPosition: workStatus < 3 ? '四川省成都市武侯区天府大道中段88号' : '四川省成都市锦江区东大街12号',
    remarks: workStatus < 3 ? '' : '陪同客户选材料',
    signinImgUrl: drawingUrl('card', workStatus < 3 ? '6b8fb3' : 'b3806b', workStatus < 3 ? '门店' : '外勤'),
  })
  // Within a day the latest comes first. Day 2 has the additional clock-in outside the store, at
  // 14:30.
  return Array.from({ length: 13 }, (_, index) => index + 1).flatMap(day => [
    clockIn(day, 18.1, 2, 0),
    ...(day === 2 ? [clockIn(day, 14.5, 3, 1)] : []),
    clockIn(day, 8.8, 1, 2),
  ])
}

function addClockIn(call: Call) {
  const { world, fields, files } = call
  const { isSigninRange, signinTime, signinPosition = '', remarks = '' } = fields
  const workStatus = Number(fields.workStatus)
  const time = parseMoment(signinTime)
  if (!time || !signinPosition) return refuse('打卡信息不完整！')
  // The two fields must agree: '0' goes with status 3 and '1' with 1 and 2. A status that isn't a
  // number becomes NaN and is refused too.
  if (isSigninRange !== (workStatus === 3 ? '0' : '1') || ![1, 2, 3].includes(workStatus))
    refuse('打卡类型错误！')
  // Comes after all checks, so a refused clock-in leaves no uploaded picture behind.
  clockIns(world).unshift({
    id: world.nextId(),
    userId: callerOf(call).user.userId,
    signinTime: time,
    workStatus,
    isSigninRange: isSigninRange === '1',
    signinPosition,
    remarks,
    signinImgUrl: saveUploadedPicture(world, files.file),
  })
  return undefined
}

function listClockIns({ world, session, fields }: Call) {
  // Here signinTime is a day, not a moment as in addClockIn. If it is empty, all days are listed.
  const { signinTime: day } = fields
  const found = clockIns(world)
    .filter(({ userId, signinTime }) => userId === session.userId && (!day || dayText(signinTime) === day))
    .map(one => ({ ...one, signinImgUrl: fullUrl(one.signinImgUrl) }))
  return pageOf(found, fields, 'total')
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const sent = ['isSigninRange', 'workStatus', 'signinTime', 'signinPosition', 'remarks']
  server.route('/app/employee/add/signin', { fields: [...who, ...sent], takes: 'upload' }, addClockIn)
  server.route('/app/employee/query/signin', { fields: [...who, 'signinTime', 'page', 'size'] }, listClockIns)
}
