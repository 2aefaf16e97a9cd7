import { periodOf, type Period } from '../periods'

// The periods of which a seller can look at a customer's purchases.

export interface ChosenPeriod extends Period {
  name: string
}

/** The one that he bounds himself. */
export const ownPeriod = '自定义'

const names = ['', ownPeriod, '去年', '本月', '1个月', '3个月', '6个月', '12个月', '休眠']
const captions: Record<string, string> = { [ownPeriod]: '自定义信息', 休眠: '休眠(1年前信息)' }

/** All of them, as they are today; the first is all time. */
export const periodsFor = (registerDate?: string): ChosenPeriod[] =>
  names.map(name => {
    const { caption, startTime, endTime } = periodOf({ createTime: registerDate }, name)
    return { name, caption: captions[name] ?? caption, startTime, endTime }
  })

/** What a period is called where it doesn't stand above figures. */
export const labelOf = ({ caption }: Period) => caption.replace('信息', '')
