/*
 * Notes visits with `addVisit` and reads them back with `findVisits`, against the server of the
 * test app and without opening a screen. `start` has to come first wherever a visit is noted or a
 * target is parsed, since both need a signed-in user. The check for incomplete targets works
 * without the app.
 */
import { expect, test } from 'vitest'
import { startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { savePictureInApp } from '@/platform/files'
import type { ClockInPhoto } from './photo'
import { incompleteTargetsProblem, parseVisitTarget, type VisitTarget } from './targets'
import { addVisit, findVisits, nextDailyVisitNumber, findNextVisitNumber } from './visit'

/**
 * The Swedish locale writes dates as year-month-day, the form that `addVisit` gets here, and in
 * local time.
 */
const day = new Date().toLocaleDateString('sv')
const position = '四川省成都市武侯区天府大道中段88号'
const takePhoto = async (time = `${day} 09:07`): Promise<ClockInPhoto> => ({
  path: await savePictureInApp(new Blob(['photo'], { type: 'image/jpeg' })),
  time,
  place: { longitude: 104.06, latitude: 30.57, addresses: position },
})

async function start() {
  const app = await startTestApp()
  await signInAs('seller')
  const member = parseVisitTarget('{"cusId":4002,"cusType":6,"name":"王建国","mobile":"13800004002"}')!
  const stranger: VisitTarget = {
    empId: 100,
    memberId: '',
    memberType: '',
    memberName: '郭女士',
    memberPhone: '13800001234',
  }
  return { ...app, member, stranger }
}

test('a visit stands with everybody visited, and counts as one of the day', async () => {
  const { member, stranger, sent } = await start()
  // The space before the 2 is removed on the way. In the remarks below, spaces disappear and the
  // line break becomes a space.
  const answers = { attribute3: '零售', attribute4: ' 2' }
  const photo = await takePhoto()
  await addVisit([member, stranger], { day, way: '工地', remarks: '看 样板\n下单', photo, answers })

  // One visit with two targets is stored for each of them, so both have a history with a total of
  // 1.
  for (const visited of [member, stranger])
    expect(await findVisits(visited)).toMatchObject({
      memberName: visited.memberName,
      totalVisitNumber: 1,
      detailsrDOList: [
        { remarks: '看样板 下单', visitPosition: position, attribute4: '2', createName: '林晓' },
      ],
    })
  // The user's id is a text in the parsed target but a number in the stranger, and both are sent
  // as they are.
  expect(JSON.parse(sent('/app/user/add/member/visit')[0]!.clockHeaderList!)).toEqual([
    {
      empId: '100',
      memberId: 4002,
      memberType: 'HY',
      memberName: '王建国',
      memberPhone: '13800004002',
    },
    stranger,
  ])
  // The visit to two people counts once for the day, so the next number is 2 and not 3. A day
  // without visits starts at 1.
  expect([
    nextDailyVisitNumber(day),
    await findNextVisitNumber(member),
    nextDailyVisitNumber('2020-01-01'),
  ]).toEqual([2, 2, 1])
})

test('who visits by phone proves no place, and the visit is none of those counted', async () => {
  const { member } = await start()
  // A photo is passed on purpose: for a visit by phone, it must not reach the record.
  await addVisit([member], { day: '2026-03-05', way: '电话', remarks: '', photo: await takePhoto() })
  const [visit] = (await findVisits(member))!.detailsrDOList!
  expect(visit).toMatchObject({ visitTime: expect.stringMatching('^2026-03-05 '), visitPosition: '' })
  expect([visit!.visitImgUrl, nextDailyVisitNumber(day)]).toEqual([undefined, 1])
})

test.each([
  [6, 'HY'],
  ['21', 'DZ'],
  ['2', 'ZS'],
  ['', 'ZS'],
])('a customer of type %j is visited as %s', async (cusType, memberType) => {
  // The target contains the id of the user, so somebody must be signed in before parsing.
  await start()
  expect(parseVisitTarget(JSON.stringify({ cusId: 1, cusType }))).toMatchObject({ memberId: 1, memberType })
  expect(parseVisitTarget('null')).toBeUndefined()
})

test('nobody is visited without a name and a phone', () => {
  const known = { memberName: '王女士', memberPhone: '13800004001' }
  expect(incompleteTargetsProblem([])).toBe('请选择拜访对象！')
  expect(incompleteTargetsProblem([known])).toBeUndefined()
  // The first incomplete person is named, with whatever is known. The phone is missing here, so
  // only the name stands in the brackets.
  expect(incompleteTargetsProblem([known, { memberName: '赵敏' }])).toBe(
    '拜访对象【赵敏】信息不全，请先补充信息哦！',
  )
})
