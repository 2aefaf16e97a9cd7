/*
 * Keeps prospects and lets staff list, open, add and change them. The form values stay together in
 * fields under the names that the app uses, while ids, people and times stand beside them;
 * prospectRecord merges both into one flat answer. The list is limited to the branch companies
 * that the caller may see, and changes to the employee in charge.
 */
import type { CompanyCode } from '../../src/core/user/codes'
import { toDateParts } from '../../src/core/texts/dates'
import { findBranchCompany } from '../company/company'
import { callerOf } from '../company/people'
import { visibleBranchCompanies } from '../company/price-lists'
import { drawingUrl, fullUrls } from '../drawings'
import { findById, pageOf, records, refuse, type Area, type Call, type Fields, type World } from '../world'

// Owners of shops whom staff want to win as customers.

interface Prospect {
  id: number
  /** What the user entered in the form, with the code and the name of the branch company. */
  fields: Fields
  /**
   * Has the right to change the prospect only as long as there is no managerId.
   */
  creatorId: number
  creatorName: string
  /** The employee who is in charge of the prospect. If missing, it is the creator. */
  managerId?: number
  managerName?: string
  /**
   * Both modifier fields are missing until the first update.
   */
  modifierId?: number
  modifierName?: string
  createTime: ReturnType<typeof toDateParts>
  modifyTime: ReturnType<typeof toDateParts>
}

/**
 * makeProspects takes names from the start, so this list limits its count to 12. A name that ends
 * in 姐 also makes the prospect a woman in attribute1.
 */
const names = [
  '邹老板',
  '龙姐',
  '万师傅',
  '汪经理',
  '黎老板',
  '向姐',
  '覃老板',
  '滕师傅',
  '甘老板',
  '祝姐',
  '阮经理',
  '卜老板',
]

/** The newest first. */
export const prospects = records((world): Prospect[] => [
  ...makeProspects(world, 9201, 'GZC001', 112, '蒋渠道', '贵阳西南国际建材城', 12),
  ...makeProspects(world, 9231, 'ASC001', 111, '冯运营', '成都富森美家居', 7),
  ...makeProspects(world, 9261, 'PCC001', 111, '冯运营', '龙泉驿建材市场', 3),
])

/**
 * Makes prospects of one branch company and market, with ids that count up from firstId. The
 * ranges must not overlap: 9201 with 12 prospects ends at 9212, before the next one starts at
 * 9231.
 */
function makeProspects(
  world: World,
  firstId: number,
  company: CompanyCode,
  creatorId: number,
  creatorName: string,
  market: string,
  count: number,
) {
  return names.slice(0, count).map((memberName, index): Prospect => {
    // The first is 3 hours old and each further one 40 hours older, so the second is 43.
    const time = toDateParts(new Date(world.now().getTime() - (index * 40 + 3) * 3_600_000))
    // The third of each group has no phone number, as an example of an incomplete entry;
    // checkedFields doesn't require one either.
    const isPhoneKnown = index !== 2
    return {
      id: firstId + index,
      creatorId,
      creatorName,
      ...(index % 3 === 1 && { managerId: 123, managerName: '秦区域' }),
      createTime: time,
      modifyTime: time,
      fields: {
        structureCode: company,
        structureName: findBranchCompany(company).name,
        memberName,
        memberPhone: isPhoneKnown ? `1350000${firstId + index}` : '',
        attribute1: memberName.endsWith('姐') ? '女' : '男',
        attribute2: `${32 + index}`,
        attribute4: index % 2 ? '否' : '是',
        attribute6: `${3 + index}`,
        attribute7: market,
        attribute8: `${1 + (index % 4)}区${100 + index}号`,
        attribute9: `${40 + index * 5}平方米`,
        attribute11: ['Westvale', '本地品牌'][index % 2]!,
        attribute12: index % 2 ? '杂货铺' : '专卖店',
        attribute14: '2',
        attribute17: drawingUrl('board', '9a8a5b', '门头'),
        attribute20: '每月一次',
        attribute21: ['客户对公司有意向', '公司对客户有意向', '双方均有意向'][index % 3]!,
      },
    }
  })
}

/**
 * Two names and attribute1 to attribute21, 23 in all. The routes, checkedFields and prospectRecord
 * share this list, so a new form field has to be added only here.
 */
const formFields = [
  'memberName',
  'memberPhone',
  ...Array.from({ length: 21 }, (_, at) => `attribute${at + 1}`),
]

/**
 * The order of the spreads matters: entered values replace the undefined placeholders, and the
 * prospect's own id and people come last. The pictures get full addresses only in the answer, not
 * in the stored record.
 */
const prospectRecord = ({ fields, ...prospect }: Prospect) => ({
  ...Object.fromEntries(formFields.map(name => [name, undefined])),
  ...fields,
  attribute17: fields.attribute17 && fullUrls(fields.attribute17),
  ...prospect,
})

/** Returns the prospects of all branch companies in the caller's charge, or of the one that the request names. */
function visibleProspects(call: Call) {
  const { structureCode } = call.fields
  // Turned into text because the request and the stored fields hold the company code as text.
  const branches = visibleBranchCompanies(callerOf(call).user).map(({ number }) => String(number))
  // A company outside the caller's charge is refused rather than answered with an empty list.
  if (structureCode && !branches.includes(structureCode)) refuse('您没有查看该公司的权限')
  const wanted = structureCode ? [structureCode] : branches
  return prospects(call.world).filter(({ fields }) => wanted.includes(fields.structureCode!))
}

/**
 * Copies only the names of the form and the company, so that ids and user data in the same request
 * don't get into the stored fields. An empty value counts as missing.
 */
function checkedFields({ fields }: Call) {
  const required = ['memberName', 'attribute1', 'attribute7', 'attribute9', 'attribute11', 'attribute17']
  if (required.some(name => !fields[name])) refuse('外部客户信息不完整！')
  const names = [...formFields, 'structureCode', 'structureName']
  return Object.fromEntries(names.map(name => [name, fields[name]!]))
}

function addProspect(call: Call) {
  const { world, fields } = call
  const time = toDateParts(world.now())
  const creator = { creatorId: Number(fields.creatorId), creatorName: fields.creatorName! }
  // Goes to the front, which keeps the newest first.
  prospects(world).unshift({
    id: world.nextId(),
    fields: checkedFields(call),
    ...creator,
    createTime: time,
    modifyTime: time,
  })
}

function updateProspect(call: Call) {
  const { world, fields } = call
  const prospect = findById(prospects(world), fields.id, '外部客户不存在！')
  const { userId } = callerOf(call).user
  // A manager takes the place of the creator. Prospect 9202, for example, has manager 123, so its
  // creator 112 can no longer change it.
  if ((prospect.managerId ?? prospect.creatorId) !== userId) refuse('您不能修改该外部客户！')
  // The form values are replaced as a whole: an optional one that the request leaves out is lost.
  // Creator, manager and createTime stay, and so does the place in the list.
  Object.assign(prospect, {
    fields: checkedFields(call),
    modifierId: userId,
    modifierName: fields.modifierName,
    modifyTime: toDateParts(world.now()),
  })
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const form = [...formFields, 'structureCode', 'structureName']
  const filters = ['page', 'size', 'structureCode?', 'keywords?']
  server.route('/app/cusServeRecord/intention/list/page', { fields: [...who, ...filters] }, call => {
    const { keywords = '' } = call.fields
    // Name and phone are searched as one text, so a part of either is enough, and empty keywords
    // match all.
    const found = visibleProspects(call).filter(({ fields: { memberName, memberPhone } }) =>
      `${memberName} ${memberPhone}`.includes(keywords),
    )
    return pageOf(found.map(prospectRecord), call.fields, 'total')
  })
  server.route('/app/cusServeRecord/intention/detail', { fields: [...who, 'id'] }, ({ world, fields }) =>
    prospectRecord(findById(prospects(world), fields.id, '外部客户不存在！')),
  )
  server.route(
    '/app/cusServeRecord/intention/save',
    { fields: [...form, 'creatorId', 'creatorName'] },
    addProspect,
  )
  server.route(
    '/app/cusServeRecord/intention/update',
    { fields: [...form, 'id', 'modifierId', 'modifierName'] },
    updateProspect,
  )
}
