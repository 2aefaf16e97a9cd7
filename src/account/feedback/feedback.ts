/** What a feedback can be about. */
export const subjects = { CP: '产品', SC: '色彩', DM: '店面', JF: '交付', OT: '其他' }

export interface Feedback {
  type: keyof typeof subjects
  phone: string
  content: string
}
