import { knownMoment } from '@/core/texts/dates'
import { requisitionStatusText } from '@/core/trade/order-status'
import type { ArtRequisition } from './order'

// Materials that workers take for an order, from a warehouse or a store.

export const requisitionStatus = ({ status }: ArtRequisition) => requisitionStatusText('领用单', status)

export const shippedAt = ({ shipDate }: ArtRequisition) => knownMoment(shipDate, 'isHM') || '-'

export const isFromStore = ({ recipientsCss }: ArtRequisition) => recipientsCss === 'MDLY'

const ways = { CKLY: '仓库出货', MDLY: '门店出货' }
export const wayOf = ({ recipientsCss }: ArtRequisition) => (recipientsCss && ways[recipientsCss]) || '其他'

/** What a warehouse sends can be followed: from the moment it is awaited. */
export const canFollow = ({ recipientsCss, status }: ArtRequisition) =>
  recipientsCss === 'CKLY' && [1, 2, 3, 5].includes(Number(status))

/** Saved, and not yet sent off. */
export const isDraft = ({ status }: ArtRequisition) => Number(status) === 0
