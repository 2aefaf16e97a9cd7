/** A block of an agreement or notice. */
export interface NoticeText {
  title: string
  subTitle: string
  tipsArray: string[]
}

export const numbered = (items: string[]) => items.map((item, index) => `${index + 1}）${item}`)
