import { roundTo, times, type Amount } from '@/core/texts/format'
import { ownerPhone, sections, type CartLine, type MaterialList } from './server-list'

// The lines of the material list as the cart shows them.

/** The lines as they stand on the screen: delisted ones first, each section by itself. */
export const groupsOf = (lines: CartLine[]) =>
  [true, false].flatMap(isDelisted =>
    sections
      .map(section => ({
        section,
        isDelisted,
        lines: lines.filter(line => line.section === section && line.isDelisted === isDelisted),
      }))
      .filter(group => group.lines.length),
  )

/** Whose lines they are: the owner of the product coupons, or the worker. */
export function sectionTitle(section: CartLine['section'], list: MaterialList) {
  if (section === 'goods') return ''
  if (section === 'audited') return list.auditListRes?.worker ?? ''
  const owner = list.couponListRes?.customer
  return owner ? `顾客：${owner} ${ownerPhone(list)}` : '产品券'
}

/** As cart and confirmation write amounts: without commas. */
export const money = (amount: Amount) => roundTo(amount).toFixed(2)

/** Goods that are off the market have no price. */
export const lineTotal = ({ markPrice, isDelisted }: CartLine, quantity: number) =>
  isDelisted ? 0 : times(markPrice, quantity)
