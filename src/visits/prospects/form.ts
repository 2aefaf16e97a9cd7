import { post } from '@/core/server/request'
import { currentUser } from '@/core/user'
import type { FieldName, ProspectRecord } from './prospect'

// What is known of a prospect, as staff enter it.

export interface Field {
  name: FieldName
  label: string
  /** Any text, unless it is something else. */
  kind?: 'phone' | 'count' | 'amount' | 'photo'
  /** How many characters it takes; one that takes more than others has several lines. */
  max?: number
  /** One of these is chosen. */
  options?: string[]
  required?: boolean
}

interface Section {
  title: string
  /** Beside the title. */
  note?: string
  /** Under it, in colour. */
  warning?: string
  required?: boolean
  fields: Field[]
}

export const sections: Section[] = [
  {
    title: '外部客户基础信息',
    warning: '(电话确认后不能再修改哦！)',
    fields: [
      { name: 'memberName', label: '姓名', max: 10, required: true },
      { name: 'memberPhone', label: '电话', kind: 'phone', max: 11 },
      { name: 'attribute1', label: '性别', options: ['男', '女'], required: true },
      { name: 'attribute2', label: '年龄', kind: 'amount', max: 11 },
      { name: 'attribute3', label: '城市', max: 20 },
      { name: 'attribute4', label: '是否经营其他项目', options: ['是', '否'] },
      { name: 'attribute5', label: '是否合伙生意', options: ['是', '否'] },
      { name: 'attribute6', label: '经营年限', kind: 'amount', max: 11 },
    ],
  },
  {
    title: '外部客户现有店面信息',
    fields: [
      { name: 'attribute7', label: '所属建材市场', required: true },
      { name: 'attribute8', label: '具体地址（含门牌号）' },
      { name: 'attribute9', label: '店面面积', max: 10, required: true },
      { name: 'attribute10', label: '开间', kind: 'amount', max: 11 },
      { name: 'attribute11', label: '现营品牌', required: true },
      { name: 'attribute12', label: '店面类型', options: ['杂货铺', '专卖店'] },
      { name: 'attribute13', label: '年销量' },
    ],
  },
  {
    title: '团队信息',
    fields: [
      { name: 'attribute14', label: '导购人数', kind: 'count', max: 11 },
      { name: 'attribute15', label: '业务员人数', kind: 'count', max: 11 },
      { name: 'attribute16', label: '其他' },
    ],
  },
  {
    title: '门头照片',
    note: '最多提交1张照片',
    required: true,
    fields: [{ name: 'attribute17', label: '门头照片', kind: 'photo', required: true }],
  },
  { title: '口岸说明', fields: [{ name: 'attribute18', label: '' }] },
  {
    title: '拜访信息',
    fields: [
      { name: 'attribute19', label: '规划品牌' },
      { name: 'attribute20', label: '计划拜访频率' },
      {
        name: 'attribute21',
        label: '现在意向情况',
        options: ['客户对公司有意向', '公司对客户有意向', '双方均有意向'],
      },
    ],
  },
]

const fields = sections.flatMap(section => section.fields)

type Entry = Record<FieldName, string>
export const entryOf = (record: ProspectRecord | undefined) =>
  Object.fromEntries(fields.map(({ name }) => [name, record?.[name] ?? ''])) as Entry

/** A phone on record was confirmed, and stays. */
export const isFixed = (name: FieldName, record?: ProspectRecord) =>
  name === 'memberPhone' && Boolean(record?.memberPhone)

/** What keeps the entry from being saved, and where; nothing when all is well. */
export function problemIn(
  entry: Entry,
  record?: ProspectRecord,
): [text: string, field: FieldName] | undefined {
  const { memberPhone } = entry
  if (memberPhone && memberPhone.length !== 11 && !isFixed('memberPhone', record))
    return ['请输入有效电话', 'memberPhone']
  const missing = fields.find(({ name, required }) => required && !entry[name])
  if (!missing) return undefined
  const { name, label, kind, options } = missing
  if (kind === 'photo') return ['请提供门头照片！', name]
  return [(options ? '请选择' : '请输入') + label, name]
}

/** Whoever follows the prospect up may change his record; without such a person, whoever added him. */
export const mayChange = ({ managerId, creatorId }: ProspectRecord) =>
  String(managerId || creatorId) === String(currentUser()?.userId)

/** The prospect belongs to the branch of whoever changed him last. */
export function save(entry: Entry, record?: ProspectRecord) {
  const { number: structureCode, structureName, userId, userName } = currentUser() ?? {}
  const fields = { ...entry, structureCode, structureName }
  const path = '/app/cusServeRecord/intention'
  return record
    ? post(`${path}/update`, { ...fields, id: record.id, modifierId: userId, modifierName: userName })
    : post(`${path}/save`, { ...fields, creatorId: userId, creatorName: userName })
}
