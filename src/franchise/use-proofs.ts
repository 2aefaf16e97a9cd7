import { computed, ref, shallowRef, triggerRef, watch } from 'vue'
import { tellChange } from '@/core/server/changes'
import type { PayMethod } from '@/core/money/online-payment'
import { orNothing } from '@/core/server/request'
import { useRecordChangeCheck } from '@/core/server/shared-record'
import { settings } from '@/core/app/settings'
import { useUnsavedWarning } from '@/core/entry/unsaved'
import { mayHaveHappened, useAction, type Load } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { writeJson } from '@/platform/json'
import { useView } from '@/platform/use-view'
import { askInput } from '@/popups/input-dialogs'
import { uploadRequisitionVoucherPictures, sendVouchers } from '@/wallet/vouchers/submission'
import { requisitionVouchers, createVoucher } from '@/wallet/vouchers/voucher'
import {
  loadRequisition,
  allowedRequisitionPaymentStep,
  type RequisitionPayment,
  type Requisition,
} from './order'
import { mergeProofs, findNewPayments, newPaymentProof, toVoucher, type PaymentProof } from './proofs'
import { isRequisitionOpen } from './states'

export type PaymentProofs = ReturnType<typeof usePaymentProofs>

/**
 * Manages the payments of a requisition for the page that loads it. `RequisitionProofs.vue` shows them. `ProofsBar.vue`
 * submits or approves them: `step` says which of the two the user may do. What the user has entered stays when the
 * requisition is loaded again.
 */
export function usePaymentProofs(order: Load<Requisition>) {
  const view = useView()
  const proofs = shallowRef<PaymentProof[]>([])
  /** The key of the payment whose picture could not be sent. */
  const failed = ref<PaymentProof['key']>()

  const number = () => order.data.value!.mainPurchaseNo
  /** False for gifts, and for orders that are paid with the store's rebates in goods (货返). */
  const isPaidFor = computed(() => !['货返单', '赠品单'].includes(order.data.value?.orderType ?? ''))
  const canChange = computed(() => order.data.value !== undefined && isRequisitionOpen(order.data.value))
  const step = computed(() => {
    const own = canChange.value ? allowedRequisitionPaymentStep() : undefined
    // Without payments there is nothing to submit, but the order must still be approved.
    return isPaidFor.value || own === 'approve' ? own : undefined
  })
  const paysOnline = computed(() => {
    const { structureName = '' } = order.data.value ?? {}
    return canChange.value && settings.onlineRequisitionCompanies.includes(structureName)
  })

  const unsent = () => proofs.value.filter(({ entered }) => entered)
  useUnsavedWarning(() => unsent().length > 0)

  /**
   * Lets the user add a payment, or change an existing one. Returns the key of this payment, or nothing if the user has
   * changed nothing.
   */
  async function edit(proof?: PaymentProof) {
    const known = proof && toVoucher(proof, number())
    const { paymentTypes: kinds, bankVOList = [] } = order.data.value!
    const banks = bankVOList.map(({ code }) => code)
    const extrasobj = { voucher: known, kinds, banks }
    const voucher = await view.ask({ view: 'page/myJMSOrder/myJMSProofInfo', extrasobj })
    if (!voucher || (known && writeJson(voucher) === writeJson(createVoucher(known)))) return undefined
    const transferNumber = voucher.photoUrl === known?.photoUrl ? known.transferNumber : undefined
    const entered = { ...voucher, orderNo: number(), transferNumber }
    if (!proof) {
      const added = newPaymentProof({ entered })
      proofs.value = [...proofs.value, added]
      return added.key
    }
    // Other people may have removed the payment meanwhile.
    if (!proofs.value.some(({ key }) => key === proof.key)) toast('该凭证已变更，请核对后再修改！')
    proofs.value = proofs.value.map(one => (one.key === proof.key ? { ...one, entered } : one))
    if (failed.value === proof.key) failed.value = undefined
    return proof.key
  }

  const payments = () => order.data.value?.phMainPaymentInformationList
  const text = '该要货单已变更，请核对后再操作！'
  const mustBeUnchanged = useRecordChangeCheck(order, {
    // A user who approves the order must have seen all its payments.
    seen: () => [canChange.value, unsent().length, step.value === 'approve' && payments()],
    text,
  })
  const mustShowPayments = useRecordChangeCheck(order, { seen: payments, text })

  const vouchers = () => proofs.value.map(proof => toVoucher(proof, number()))

  const { run: send } = useAction(
    async () => {
      failed.value = undefined
      // Sending the pictures takes time, and the list can change meanwhile. `place` is an index in the list as it was
      // before.
      const shown = proofs.value
      await uploadRequisitionVoucherPictures(vouchers(), place => (failed.value = shown[place]?.key)).finally(
        () => triggerRef(proofs),
      )
      await mustBeUnchanged()
      const isApproved = step.value === 'approve'
      if (!isApproved && !proofs.value.length) return toast('请添加凭证信息！')
      await sendAll(isApproved ? 'approve' : 'submit')
      toast(isApproved ? '审核成功！' : '提交成功！')
      view.close()
    },
    { changes: () => ['requisition', number()] },
  )

  /**
   * Sends all payments. Remembers what was sent until the server answers, as the server may have saved the payments
   * without answering.
   */
  async function sendAll(purpose: Parameters<typeof sendVouchers>[0]) {
    proofs.value = proofs.value.map(proof => ({ ...proof, sent: proof.entered }))
    try {
      await sendVouchers(purpose, number(), vouchers())
    } catch (error) {
      if (!mayHaveHappened(error)) proofs.value = proofs.value.map(proof => ({ ...proof, sent: undefined }))
      throw error
    }
  }

  // Online payments: the server may get them late, so the page looks for them several times.

  const { run: pay } = useAction(async (payMethod: PayMethod) => {
    // If the last loading failed, the user may not see the last payment yet, and could pay twice.
    if (order.failure.value) await mustShowPayments()
    await askInput(view, 'requisitionPayment', { payMethod, orderNo: number() })
  })

  let stopLooking = () => {}
  view.on('updateAPIWithPay', () => {
    let left = 5
    stopLooking()
    stopLooking = view.every(20_000, () => {
      if (--left <= 0) stopLooking()
      void findOnlinePayment()
    })
  })
  /**
   * Reloads the page if the server has a new payment. Also reloads it if the order was approved, as the order then
   * takes no more payments.
   */
  async function findOnlinePayment() {
    const found = await orNothing(() => loadRequisition(number()))
    const hasNewStatus = found !== undefined && found.status !== order.data.value?.status
    if (hasNewStatus || findNewPayments(found?.phMainPaymentInformationList ?? [], proofs.value).length)
      tellChange('requisition', number())
  }
  const isOnline = ({ payType = '' }: RequisitionPayment) => requisitionVouchers.kindOf(payType).isOnline

  watch(
    order.data,
    () => {
      const known = payments() ?? []
      if (findNewPayments(known, proofs.value).some(isOnline)) stopLooking()
      proofs.value = mergeProofs(proofs.value, known)
    },
    { immediate: true, flush: 'sync' },
  )

  return {
    proofs,
    failed,
    isPaidFor,
    canChange,
    step,
    paysOnline,
    edit,
    pay,
    send,
    toVoucher: (proof: PaymentProof) => toVoucher(proof, number()),
  }
}
