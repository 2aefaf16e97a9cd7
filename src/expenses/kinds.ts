// Expenses come in two kinds. A filing (活动备案) asks for money before an activity. A claim (报销) asks for the money that
// was spent on it. Both go through the same states, lists and approvals. This file holds what differs.

export type ExpenseKind = 'filing' | 'claim'

export const expenseKinds = {
  filing: {
    /** The name of this kind on the tiles of the expenses home, in titles and in messages. */
    title: '活动备案',
    detail: '活动审批详情',
    /** The first word of headings on the detail screen, such as '活动详情'. */
    word: '活动',
    form: {
      title: '新增活动备案',
      draft: '活动备案草稿',
      name: '活动名称',
      content: '活动内容',
      contentHint: '活动内容（最大可输入字数120字）',
    },
    /** Begins the message that there is nothing to choose from. */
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
    /** The request field for the record's id. Approvals and reminders use `idForApprovers`. */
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
} as const satisfies Record<ExpenseKind, object>

const states = {
  AUDIT_WAIT: { text: '待审核', colour: 'var(--van-orange)' },
  AUDITING: { text: '审核中', colour: 'var(--van-danger-color)' },
  AUDIT_PASSED: { text: '通过', colour: 'var(--van-green)' },
  AUDIT_NO_PASSED: { text: '不通过', colour: 'var(--van-danger-color)' },
  AUTO_CANCEL: { text: '自动作废', colour: 'var(--van-text-color-2)' },
  CANCEL: { text: '作废', colour: 'var(--van-danger-color)' },
  COMPLETE: { text: '完结', colour: 'var(--van-blue)' },
} as const

/** The code of a state in requests. Records from the server contain the Chinese label instead. */
export type StateCode = keyof typeof states | 'DRAFT'

const knownStates = Object.values(states)

/** Unknown states are red. */
export const expenseStateBadge = (status = '') => ({
  text: status,
  colour: knownStates.find(({ text }) => text === status)?.colour ?? 'var(--van-danger-color)',
})

/**
 * Returns whether a status belongs to a draft. The server's label for drafts isn't fixed, so every unknown label counts
 * as one.
 */
export const isDraftStatus = (status?: string) => !knownStates.some(({ text }) => text === status)
