/** The subjects of feedback, by the codes that the server uses. */
export const feedbackSubjects = { CP: '产品', SC: '色彩', DM: '店面', JF: '交付', OT: '其他' }

export interface Feedback {
  type: keyof typeof feedbackSubjects
  phone: string
  content: string
}
