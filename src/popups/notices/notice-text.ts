/** A part of an agreement or of a notice. */
export interface NoticeText {
  title: string
  subTitle: string
  tipsArray: string[]
}

export const withItemNumbers = (items: string[]) => items.map((item, index) => `${index + 1}）${item}`)
