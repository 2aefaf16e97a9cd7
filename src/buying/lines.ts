import { times } from '@/core/texts/format'
import { couponOwnerPhone, cartSections, type MaterialListLine, type MaterialList } from './server-list'

/** Groups the lines as the cart shows them: delisted lines first, then by section. */
export const groupLinesBySection = (lines: MaterialListLine[]) =>
  [true, false].flatMap(isDelisted =>
    cartSections
      .map(section => ({
        section,
        isDelisted,
        lines: lines.filter(line => line.section === section && line.isDelisted === isDelisted),
      }))
      .filter(group => group.lines.length),
  )

/**
 * Returns the title of a section: the customer who owns the product coupons, or the worker who sent the audited list.
 */
export function sectionTitle(section: MaterialListLine['section'], list: MaterialList) {
  if (section === 'goods') return ''
  if (section === 'audited') return list.auditListRes?.worker ?? ''
  const owner = list.couponListRes?.customer
  return owner ? `顾客：${owner} ${couponOwnerPhone(list)}` : '产品券'
}

/** Returns 0 for delisted goods: they have no price. */
export const lineTotal = ({ markPrice, isDelisted }: MaterialListLine, quantity: number) =>
  isDelisted ? 0 : times(markPrice, quantity)
