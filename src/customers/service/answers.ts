/** The field of a service record that contains the answer to one question. */
export type AnswerField = `attribute${number}`

/** A question without an answer has an empty text. */
export type Answers = Record<AnswerField, string>

/**
 * One question and the place of its answer. A field may occur only once in `serviceTabs`: two
 * questions with the same field would share one answer. Equal labels are fine, such as "找平", which
 * stands for `attribute12` in one tab and `attribute21` in another.
 */
export interface ServiceQuestion {
  field: AnswerField
  /** Missing if the title of the group is the question. */
  label?: string
  /** The answers from which the user chooses one. Without them, the user types the answer. */
  options?: string[]
  /** Limits a typed answer to a single line. */
  input?: 'name' | 'phone'
  hint?: string
  /**
   * Set for the craftsman's name and phone. `findServiceProblem` checks these two by their field
   * names and doesn't read this flag, so a new required question needs a check there as well.
   */
  required?: boolean
}

interface Tab {
  title: string
  /** Shows the title of the tab above its questions, too. */
  isRepeated?: boolean
  /**
   * Without a label, a question relies on the title of its group: `attribute17` is asked as "服务".
   */
  groups: { title: string; questions: ServiceQuestion[] }[]
}

/**
 * More than a text: "小装" makes `saveServiceRecord` send a store id instead of the member's id.
 * `enterCustomer` also writes "小装", "工长" or "设计师" here, so these texts must stay equal to the
 * options below.
 */
export const memberKindField: AnswerField = 'attribute4'
/**
 * Must contain more than spaces before a record can be saved.
 */
export const craftsmanNameField: AnswerField = 'attribute5'
/**
 * Must have exactly 11 characters. It is also the keyword by which `findPossibleDuplicateRecord`
 * looks for earlier records.
 */
export const craftsmanPhoneField: AnswerField = 'attribute6'

/**
 * Four questions share this array, so a change to it reaches all of them.
 */
const yesOrNo = ['是', '否']

/** The questions that sellers ask members and craftsmen, in the order of the conversation. */
export const serviceTabs: Tab[] = [
  {
    title: '会员',
    groups: [
      {
        title: '会员信息',
        questions: [{ field: memberKindField, label: '会员性质', options: ['设计师', '工长', '小装'] }],
      },
      {
        title: '工地情况',
        questions: [
          { field: 'attribute1', label: '年接单量' },
          { field: 'attribute2', label: '主要使用产品' },
          { field: 'attribute3', label: '墙工价格' },
        ],
      },
    ],
  },
  {
    title: '技师',
    groups: [
      {
        title: '技师信息',
        questions: [
          {
            field: craftsmanNameField,
            label: '技师姓名',
            input: 'name',
            hint: '输入技师姓名',
            required: true,
          },
          {
            field: craftsmanPhoneField,
            label: '技师电话',
            input: 'phone',
            hint: '输入技师电话',
            required: true,
          },
        ],
      },
      {
        title: '接单情况',
        questions: [
          { field: 'attribute7', label: '月均接单量', hint: '请输入月均接单量' },
          { field: 'attribute8', label: '年接业主单量', hint: '请输入年接业主单量' },
          { field: 'attribute9', label: '是否接翻新工地', options: yesOrNo },
        ],
      },
      {
        title: '工价',
        questions: [
          { field: 'attribute10', label: '普通墙面的工价' },
          { field: 'attribute11', label: '是否做过肌理漆', options: yesOrNo },
        ],
      },
    ],
  },
  {
    title: '会员产品及售前服务沟通',
    isRepeated: true,
    groups: [
      {
        title: '双包产品的价格、质量、红包同友商的对比',
        questions: [
          { field: 'attribute12', label: '找平' },
          { field: 'attribute13', label: '乳胶漆' },
        ],
      },
      {
        title: '业主产品沟通',
        questions: [
          { field: 'attribute14', label: '价格管理' },
          { field: 'attribute15', label: '易擦洗、肌理、光泽等效果' },
          { field: 'attribute16', label: '环保' },
        ],
      },
      { title: '服务', questions: [{ field: 'attribute17' }] },
    ],
  },
  {
    title: '会员工地服务沟通',
    isRepeated: true,
    groups: [
      { title: '提议建一对一服务群', questions: [{ field: 'attribute18' }] },
      { title: '收集主要合作技师信息', questions: [{ field: 'attribute19' }] },
    ],
  },
  {
    title: '技师沟通',
    groups: [
      {
        title: '同技师确认是否为会员主要合作对象',
        questions: [{ field: 'attribute20', options: yesOrNo }],
      },
      {
        title: '沟通红包、质量、施工性能、服务',
        questions: [
          { field: 'attribute21', label: '找平' },
          { field: 'attribute22', label: '乳胶漆' },
        ],
      },
      {
        title: '询问Harlund产品使用情况',
        questions: [
          { field: 'attribute23', label: '是否用过Harlund产品', options: yesOrNo },
          { field: 'attribute24', label: '认识使用Harlund产品的其它会员姓名' },
        ],
      },
    ],
  },
  {
    title: '沟通反馈',
    groups: [
      { title: '反馈沟通情况', questions: [{ field: 'attribute25' }] },
      { title: '反馈使用过Harlund产品的评价', questions: [{ field: 'attribute26' }] },
      { title: '反馈使用意向', questions: [{ field: 'attribute27' }] },
    ],
  },
  {
    title: '确认生意机会',
    groups: [
      { title: '询问目前有没有要送货的工地', questions: [{ field: 'attribute28' }] },
      { title: '确认送货', questions: [{ field: 'attribute29' }] },
    ],
  },
  {
    title: '工地服务',
    groups: [
      { title: '备货', questions: [{ field: 'attribute30' }] },
      { title: '送货', questions: [{ field: 'attribute31' }] },
      {
        title: '工地服务',
        questions: [
          { field: 'attribute32', label: '提醒领红包' },
          { field: 'attribute33', label: '转介绍姓名' },
          { field: 'attribute34', label: '向会员反馈' },
        ],
      },
    ],
  },
  { title: '备注', groups: [{ title: '备注', questions: [{ field: 'attribute35' }] }] },
]

/**
 * Keeps the order of the conversation and not of the numbers: the first tab gives `attribute4`, 1,
 * 2, 3. `serviceAnswers` builds its result from these fields alone, so an answer whose question is
 * taken out of the table no longer reaches the form or the saved record.
 */
const fieldsIn = ({ groups }: Tab) => groups.flatMap(({ questions }) => questions.map(({ field }) => field))

/**
 * Counts from 0: `attribute6` is in the second tab and gives 1. The type allows any number, but a
 * field that no tab contains, such as `attribute36`, gives -1, which callers must not use as an
 * index.
 */
export const findTabIndex = (field: AnswerField) =>
  serviceTabs.findIndex(tab => fieldsIn(tab).includes(field))

/** Missing answers become empty texts. */
export const serviceAnswers = (record: Partial<Answers> = {}): Answers =>
  Object.fromEntries(serviceTabs.flatMap(fieldsIn).map(field => [field, record[field] ?? '']))
