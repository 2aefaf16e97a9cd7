/*
 * Checks how a record becomes a card and how a site's address is shortened for a map search. Both
 * are tables of inputs and expected results without an app or a server.
 */
import { expect, test } from 'vitest'
import { recordCard, type ClockInRecord } from './records'
import { siteSearchText } from './site'

/**
 * Flattens the facts to one line, so that a row can be compared at a glance. A phone number
 * follows its empty value, which gives 电话：13800000001.
 */
const cardContent = (record: ClockInRecord) => {
  // The default time comes before `...record`, so a row could set its own.
  const { facts, picture, pictures } = recordCard({ signinTime: '2026-03-05 09:07:04', ...record }, 'isYMD')
  return [
    facts.map(({ label, value, phone = '' }) => `${label}：${value}${phone}`).join('|'),
    picture,
    pictures,
  ]
}

// The remark `"急"{` has a brace but not `{"`, so it stays text. Broken JSON leaves a report's
// labels with dashes instead of failing.
test.each<[string, ClockInRecord, ...ReturnType<typeof cardContent>]>([
  [
    'a clock-in',
    { workStatus: '每日打卡', name: '吴师傅', mobile: '13800000001', remarks: '"急"{', signinImgUrl: 'a,,b' },
    '打卡日期：2026-03-05|打卡人：吴师傅|电话：13800000001|打卡地址：-|备注："急"{',
    undefined,
    ['a', 'b'],
  ],
  [
    'an inspection that names every area without work',
    {
      workStatus: '基检报告',
      remarks: JSON.stringify({
        baseDate: '2026-03-04',
        worker: null,
        remarkList: [{ name: '客厅', status: true }, { name: '卧室' }, { name: '厨房', status: true }],
        inspectionImgUrl: 'c,d',
      }),
      signinImgUrl: 'a',
    },
    '基检日期：2026-03-04|基检人员：-|整改意见：-|备注：不需要施工区域-客厅、厨房',
    'a',
    ['c', 'd'],
  ],
  [
    'a report with several pictures',
    { workStatus: '完工验收', remarks: '{"infoList":[{"title":"其它","desc":"无"}]}', signinImgUrl: 'a,b' },
    '完工日期：-|验收日期：-|维修说明：-|其它：无',
    'a',
    ['b'],
  ],
  [
    'a report that nobody can read',
    { workStatus: '交付通知书', remarks: '{"foremanName":' },
    '进场日期：-|工长信息：-|工艺要求：-|细节要求：-',
    '',
    [],
  ],
])('the card of %s', (_, record, ...card) => expect(cardContent(record)).toEqual(card))

// A city named like its province appears once, 城区 is dropped, a compound already in the detailed
// address is not repeated, and brackets vanish.
test.each([
  [
    { deliveryProvince: '重庆市', deliveryCity: '重庆市', deliveryCounty: '渝北区', deliveryStreet: '城区' },
    '重庆市渝北区',
  ],
  [{ residenceName: '天府花园', detailedAddress: '天府花园6栋（北门）' }, '天府花园6栋北门'],
  [{}, ''],
])('the address of the site %j is looked for as "%s"', (order, address) =>
  expect(siteSearchText(order)).toBe(address),
)
