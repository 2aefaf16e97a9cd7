import { formatKnownMoment } from '@/core/texts/dates'
import { requisitionStatusText } from '@/core/trade/order-status'
import type { ArtRequisition } from './order'

// Materials that workers take for an order, from a warehouse or a store.

export const requisitionStatus = ({ status }: ArtRequisition) => requisitionStatusText('领用单', status)

export const shippingTimeText = ({ shipDate }: ArtRequisition) => formatKnownMoment(shipDate, 'isHM') || '-'

export const isRequisitionFromStore = ({ recipientsCss }: ArtRequisition) => recipientsCss === 'MDLY'

const ways = { CKLY: '仓库出货', MDLY: '门店出货' }
export const requisitionSourceText = ({ recipientsCss }: ArtRequisition) =>
  (recipientsCss && ways[recipientsCss]) || '其他'

/** Whether the user can track the shipment. Only a warehouse ships, and not before the requisition is sent. */
export const canTrackShipment = ({ recipientsCss, status }: ArtRequisition) =>
  recipientsCss === 'CKLY' && [1, 2, 3, 5].includes(Number(status))

export const isRequisitionDraft = ({ status }: ArtRequisition) => Number(status) === 0
