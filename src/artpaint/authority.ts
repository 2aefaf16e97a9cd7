import { tellChangeByOthers } from '@/core/server/changes'
import { post, Refusal, readWithFreshToken } from '@/core/server/request'
import { alert } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import { closeView } from '@/platform/views'
import { shortProductLineName } from './lines'
import { closeArtOrderScreens } from './order-links'

interface Step {
  userId: number | string
  fwOrderNo: string
  /** The codes of the product lines that the user acts on. */
  companyFlags: string[]
  status: string
}

/**
 * Asks the server whether the user, a worker or dispatcher, is still assigned to the order. If not, shows the
 * reason, closes the order's screens and ends the action.
 */
export async function mustStillBeAssigned({ companyFlags, ...step }: Step) {
  const fields = { ...step, companyFlags: JSON.stringify(companyFlags) }
  try {
    await readWithFreshToken(() => post('/app/artLacquer/checkWorkerOperationAuthority', fields))
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    const text = error.message.replace(/\b(MV|SN|WV|YJ|ZP)\b/g, shortProductLineName)
    await alert(text || '效果订单异常：调度是否改派或其他问题，请核对重试！', { title: '提示' })
    for (const id of ['artPaintDoRecord', 'artPaintRepairDetail']) closeView(id)
    closeArtOrderScreens(step.fwOrderNo)
    tellChangeByOthers('artOrder', step.fwOrderNo)
    throw new ActionEnded()
  }
}
