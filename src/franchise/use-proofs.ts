import { computed, ref, shallowRef, triggerRef, watch } from 'vue'
import { tellChange } from '@/core/server/changes'
import type { PayMethod } from '@/core/money/online-payment'
import { orNothing } from '@/core/server/request'
import { useAsSeen } from '@/core/server/shared-record'
import { settings } from '@/core/app/settings'
import { useUnsaved } from '@/core/entry/unsaved'
import { mayHaveHappened, useAction, type Load } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { writeJson } from '@/platform/json'
import { useView } from '@/platform/use-view'
import { askInput } from '@/popups/input-dialogs'
import { sendPictures, sendVouchers } from '@/wallet/vouchers/submission'
import { requisitionVouchers, startVoucher } from '@/wallet/vouchers/voucher'
import { loadRequisition, paymentStep, type Payment, type Requisition } from './order'
import { mergeProofs, newAmong, newProof, voucherOf, type Proof } from './proofs'
import { isOpen } from './states'

export type Proofs = ReturnType<typeof useProofs>

/**
 * The payments of a requisition, for the page that loads it. RequisitionProofs.vue shows them; ProofsBar.vue, in the
 * page's footer while there is a `step`, hands them in or passes them. What the user has noted survives each loading.
 */
export function useProofs(order: Load<Requisition>) {
  const view = useView()
  const proofs = shallowRef<Proof[]>([])
  /** Its picture did not arrive. */
  const failed = ref<Proof['key']>()

  const number = () => order.data.value!.mainPurchaseNo
  /** Returned goods and gifts are not paid for. */
  const isPaidFor = computed(() => !['货返单', '赠品单'].includes(order.data.value?.orderType ?? ''))
  const canChange = computed(() => order.data.value !== undefined && isOpen(order.data.value))
  const step = computed(() => {
    const own = canChange.value ? paymentStep() : undefined
    // Without payments there is nothing to hand in, but still something to pass.
    return isPaidFor.value || own === 'approve' ? own : undefined
  })
  const paysOnline = computed(() => {
    const { structureName = '' } = order.data.value ?? {}
    return canChange.value && settings.onlineRequisitionCompanies.includes(structureName)
  })

  const unsent = () => proofs.value.filter(({ entered }) => entered)
  useUnsaved(() => unsent().length > 0)

  /** Notes a payment, or changes what is known of one; the answer is its key. */
  async function edit(proof?: Proof) {
    const known = proof && voucherOf(proof, number())
    const { paymentTypes: kinds, bankVOList = [] } = order.data.value!
    const banks = bankVOList.map(({ code }) => code)
    const extrasobj = { voucher: known, kinds, banks }
    const voucher = await view.ask({ view: 'page/myJMSOrder/myJMSProofInfo', extrasobj })
    if (!voucher || (known && writeJson(voucher) === writeJson(startVoucher(known)))) return undefined
    const transferNumber = voucher.photoUrl === known?.photoUrl ? known.transferNumber : undefined
    const entered = { ...voucher, orderNo: number(), transferNumber }
    if (!proof) {
      const added = newProof({ entered })
      proofs.value = [...proofs.value, added]
      return added.key
    }
    // Others may have taken it back meanwhile.
    if (!proofs.value.some(({ key }) => key === proof.key)) toast('该凭证已变更，请核对后再修改！')
    proofs.value = proofs.value.map(one => (one.key === proof.key ? { ...one, entered } : one))
    if (failed.value === proof.key) failed.value = undefined
    return proof.key
  }

  const payments = () => order.data.value?.phMainPaymentInformationList
  const text = '该要货单已变更，请核对后再操作！'
  const mustBeAsSeen = useAsSeen(order, {
    // Whoever passes the order has read its payments.
    seen: () => [canChange.value, unsent().length, step.value === 'approve' && payments()],
    text,
  })
  const mustShowPayments = useAsSeen(order, { seen: payments, text })

  const vouchers = () => proofs.value.map(proof => voucherOf(proof, number()))

  const { run: send } = useAction(
    async () => {
      failed.value = undefined
      // They take their time. What others note meanwhile is loaded after them.
      const shown = proofs.value
      await sendPictures(vouchers(), place => (failed.value = shown[place]?.key)).finally(() =>
        triggerRef(proofs),
      )
      await mustBeAsSeen()
      const isApproved = step.value === 'approve'
      if (!isApproved && !proofs.value.length) return toast('请添加凭证信息！')
      await sendAll(isApproved ? 'approve' : 'submit')
      toast(isApproved ? '审核成功！' : '提交成功！')
      view.close()
    },
    { changes: () => ['requisition', number()] },
  )

  /** Until the answer is there, the server may have what the user has noted. */
  async function sendAll(purpose: Parameters<typeof sendVouchers>[0]) {
    proofs.value = proofs.value.map(proof => ({ ...proof, sent: proof.entered }))
    try {
      await sendVouchers(purpose, number(), vouchers())
    } catch (error) {
      if (!mayHaveHappened(error)) proofs.value = proofs.value.map(proof => ({ ...proof, sent: undefined }))
      throw error
    }
  }

  // A payment made online comes from the server, perhaps late: the page looks for it.

  const { run: pay } = useAction(async (payMethod: PayMethod) => {
    // The user may not see his last payment yet, and would make it again.
    if (order.failure.value) await mustShowPayments()
    await askInput(view, 'requisitionPayment', { payMethod, orderNo: number() })
  })

  let stopLooking = () => {}
  view.on('updateAPIWithPay', () => {
    let left = 5
    stopLooking()
    stopLooking = view.every(20_000, () => {
      if (--left <= 0) stopLooking()
      void look()
    })
  })
  /** Others may also have passed the order, which refuses payments from then on. */
  async function look() {
    const found = await orNothing(() => loadRequisition(number()))
    const isPassed = found !== undefined && found.status !== order.data.value?.status
    if (isPassed || newAmong(found?.phMainPaymentInformationList ?? [], proofs.value).length)
      tellChange('requisition', number())
  }
  const isOnline = ({ payType = '' }: Payment) => requisitionVouchers.kindOf(payType).isOnline

  watch(
    order.data,
    () => {
      const known = payments() ?? []
      if (newAmong(known, proofs.value).some(isOnline)) stopLooking()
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
    voucherOf: (proof: Proof) => voucherOf(proof, number()),
  }
}
