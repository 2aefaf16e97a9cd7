import { post } from '@/core/server/request'
import { currentUser } from '@/core/user'
import type { ProspectFieldName, ProspectRecord } from './prospect'

// The form for a prospect: its fields, checks and requests.

export interface ProspectFormField {
  name: ProspectFieldName
  label: string
  /** Missing for an ordinary text. */
  kind?: 'phone' | 'count' | 'amount' | 'photo'
  /** The most characters that the field takes. Without `max`, the field takes 100 and has several lines. */
  max?: number
  options?: string[]
  required?: boolean
}

interface Section {
  title: string
  /** Shown beside the title. */
  note?: string
  /** Shown under the title, in colour. */
  warning?: string
  required?: boolean
  fields: ProspectFormField[]
}

export const prospectSections: Section[] = [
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

const fields = prospectSections.flatMap(section => section.fields)

type ProspectEntry = Record<ProspectFieldName, string>
export const prospectEntry = (record: ProspectRecord | undefined) =>
  Object.fromEntries(fields.map(({ name }) => [name, record?.[name] ?? ''])) as ProspectEntry

/** Returns whether a field can't be changed. This is so for a phone number on record, because it is confirmed. */
export const isFixedProspectField = (name: ProspectFieldName, record?: ProspectRecord) =>
  name === 'memberPhone' && Boolean(record?.memberPhone)

/** Returns why the entry can't be saved, and the field to correct. */
export function prospectProblem(
  entry: ProspectEntry,
  record?: ProspectRecord,
): [text: string, field: ProspectFieldName] | undefined {
  const { memberPhone } = entry
  if (memberPhone && memberPhone.length !== 11 && !isFixedProspectField('memberPhone', record))
    return ['请输入有效电话', 'memberPhone']
  const missing = fields.find(({ name, required }) => required && !entry[name])
  if (!missing) return undefined
  const { name, label, kind, options } = missing
  if (kind === 'photo') return ['请提供门头照片！', name]
  return [(options ? '请选择' : '请输入') + label, name]
}

/** Only the manager of a prospect may change the record. If there is no manager, its creator may. */
export const mayChangeProspect = ({ managerId, creatorId }: ProspectRecord) =>
  String(managerId || creatorId) === String(currentUser()?.userId)

/** Creates a prospect, or changes `record`. In both cases, the prospect then belongs to the user's branch company. */
export function saveProspect(entry: ProspectEntry, record?: ProspectRecord) {
  const { number: structureCode, structureName, userId, userName } = currentUser() ?? {}
  const fields = { ...entry, structureCode, structureName }
  const path = '/app/cusServeRecord/intention'
  return record
    ? post(`${path}/update`, { ...fields, id: record.id, modifierId: userId, modifierName: userName })
    : post(`${path}/save`, { ...fields, creatorId: userId, creatorName: userName })
}
