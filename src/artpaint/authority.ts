import { tellNews } from '@/core/server/changes'
import { post, Refusal, withFreshToken } from '@/core/server/request'
import { alert } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { closeView } from '@/platform/views'
import { shortLineName } from './lines'
import { closeArtOrder } from './order-links'

interface Step {
  userId: number | string
  fwOrderNo: string
  /** The codes of the product lines that the user acts on. */
  companyFlags: string[]
  /** The order's present state. */
  status: string
}

/**
 * Whether a worker or dispatcher may still act on an order: it may have been given to others meanwhile. Then he reads so,
 * what he has open of it closes, and the action that asks ends.
 */
export async function checkAuthWithUserOperate({ companyFlags, ...step }: Step) {
  const fields = { ...step, companyFlags: JSON.stringify(companyFlags) }
  try {
    await withFreshToken(() => post('/app/artLacquer/checkWorkerOperationAuthority', fields))
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    const text = error.message.replace(/\b(MV|SN|WV|YJ|ZP)\b/g, shortLineName)
    await alert(text || '效果订单异常：调度是否改派或其他问题，请核对重试！', { title: '提示' })
    for (const id of ['artPaintDoRecord', 'artPaintRepairDetail']) closeView(id)
    closeArtOrder(step.fwOrderNo)
    tellNews('artOrder', step.fwOrderNo)
    throw new Ended()
  }
}
