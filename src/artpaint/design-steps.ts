import { withDefaultReason } from '@/core/server/refusals'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { askYesOrNo, toast } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import type { DesignOrder } from './field/designs'

const steps = {
  SEND_FINISH: {
    text: '请确认此单中所有设计文件都已寄送？',
    words: { yes: '确定寄送', no: '取消' },
    done: '订单【已寄送】操作成功!',
  },
  CANCEL: {
    text: '您确定要取消此单的效果设计吗？',
    words: { yes: '确定取消', no: '考虑一下' },
    done: '订单【已取消设计】操作成功!',
  },
}

export type DesignStep = keyof typeof steps

/**
 * Asks the user, then tells the server that the design files of an order were sent, or that the design is cancelled.
 */
export async function changeDesignStatus(
  { orderNo, companyFlag }: Pick<DesignOrder, 'orderNo' | 'companyFlag'>,
  handleStatus: DesignStep,
) {
  const { text, words, done } = steps[handleStatus]
  if ((await askYesOrNo(text, words)) !== 'yes') throw new ActionEnded()
  const path = '/app/effectDesignOrder/change/handleStatus'
  const fields = { ...me(), orderNo, companyFlag: companyFlag || undefined, handleStatus }
  await withDefaultReason(post(path, fields), '订单操作失败,请重试!')
  toast(done)
}
