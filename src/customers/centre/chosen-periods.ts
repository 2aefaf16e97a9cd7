import { findPeriodForCustomer, type PurchasePeriod } from '../periods'

// The periods from which the user can choose on a customer's page.

export interface ChosenPeriod extends PurchasePeriod {
  name: string
}

export const customPeriod = '自定义'

const names = ['', customPeriod, '去年', '本月', '1个月', '3个月', '6个月', '12个月', '休眠']
const captions: Record<string, string> = { [customPeriod]: '自定义信息', 休眠: '休眠(1年前信息)' }

/** Returns all periods, calculated from today. The first is all time. */
export const purchasePeriods = (registerDate?: string): ChosenPeriod[] =>
  names.map(name => {
    const { caption, startTime, endTime } = findPeriodForCustomer({ createTime: registerDate }, name)
    return { name, caption: captions[name] ?? caption, startTime, endTime }
  })

/** Returns the title of a period without the word "信息" (figures), for places that show no figures. */
export const periodTitle = ({ caption }: PurchasePeriod) => caption.replace('信息', '')
