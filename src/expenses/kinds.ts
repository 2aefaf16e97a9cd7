// A filing asks for money before an activity, a claim for the money that was spent on it. Both go through the same
// states, lists and approvals; this is what differs.

export type RecordKind = 'filing' | 'claim'

export const kinds = {
  filing: {
    /** What the tiles of the home and the tabs of the drafts call it. */
    title: '活动备案',
    detail: '活动审批详情',
    /** Begins the headings of its detail. */
    word: '活动',
    form: {
      title: '新增活动备案',
      draft: '活动备案草稿',
      name: '活动名称',
      content: '活动内容',
      contentHint: '活动内容（最大可输入字数120字）',
    },
    /** Begins what the user reads when there is nothing to choose from. */
    none: '没有',
    views: {
      detail: 'page/Audit/activityDetails',
      form: 'page/Audit/createActivity',
      own: 'page/Audit/activityList',
    },
    paths: {
      list: '/activity/filing/list',
      detail: '/activity/filing/detail',
      audit: '/activity/filing/auditActivityFilling',
      cancel: '/activity/filing/obsoleteActivit',
      remind: '/activity/filing/send/news',
      create: '/activity/filing/add/activity',
      update: '/activity/filing/updateActivity',
    },
    /** The name under which requests carry its id; whatever concerns its approvers may have another one. */
    id: 'activityId',
    idForApprovers: 'activityId',
  },
  claim: {
    title: '报销',
    detail: '报销审批详情',
    word: '报销',
    form: {
      title: '新增报销',
      draft: '报销草稿',
      name: '报销名称',
      content: '报销内容',
      contentHint: '请输入报销内容（最大可输入字数120字）',
    },
    none: '没有更多',
    views: {
      detail: 'page/Audit/reimbursementDetails',
      form: 'page/Audit/createReimbursement',
      own: 'page/Audit/reimbursementList',
    },
    paths: {
      list: '/reimbursement/apply/list',
      detail: '/reimbursement/apply/detail',
      audit: '/reimbursement/apply/auditReimbursementApply',
      cancel: '/reimbursement/apply/obsoleteReimbursement',
      remind: '/reimbursement/apply/send/news',
      create: '/reimbursement/apply/addReimbursementApplyInfo',
      update: '/reimbursement/apply/updateReimbursementApplyInfo',
    },
    id: 'reimbursementId',
    idForApprovers: 'reimbursementApplyId',
  },
} as const satisfies Record<RecordKind, object>

const states = {
  AUDIT_WAIT: { text: '待审核', colour: 'var(--van-orange)' },
  AUDITING: { text: '审核中', colour: 'var(--van-danger-color)' },
  AUDIT_PASSED: { text: '通过', colour: 'var(--van-green)' },
  AUDIT_NO_PASSED: { text: '不通过', colour: 'var(--van-danger-color)' },
  AUTO_CANCEL: { text: '自动作废', colour: 'var(--van-text-color-2)' },
  CANCEL: { text: '作废', colour: 'var(--van-danger-color)' },
  COMPLETE: { text: '完结', colour: 'var(--van-blue)' },
} as const

/** Requests name a state by its code, records by its label. */
export type StateCode = keyof typeof states | 'DRAFT'

const known = Object.values(states)

/** The label of a state in its colour. */
export const stateBadge = (status = '') => ({
  text: status,
  colour: known.find(({ text }) => text === status)?.colour ?? 'var(--van-danger-color)',
})

/** A draft's label is not agreed on: it has none of the known ones. */
export const isDraft = (status?: string) => !known.some(({ text }) => text === status)
