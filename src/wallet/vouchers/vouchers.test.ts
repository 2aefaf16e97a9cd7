/*
 * Tests vouchers from the first typed field to the request that sends them. A small editor screen
 * hosts `VoucherForm`, takes its start values from the view's extras and hands the form's check to
 * the tests through the shared `check`, so a form must be open before `missingText` is called. The
 * form tests cover missing fields, a change of kind and the amounts that pass. The last test works
 * without the form: it uploads pictures, with one failure on the way, and then sends the whole
 * list.
 */
import { expect, test, vi } from 'vitest'
import { defineComponent, h, reactive, useTemplateRef } from 'vue'
import { formatMoment } from '@/core/texts/dates'
import { toasts } from '@/platform/dialogs'
import { readFile, savePictureInApp } from '@/platform/files'
import { page, registerScreens } from '@/platform/screens'
import { useView } from '@/platform/use-view'
import { readAlert, screen, startTestApp } from '../../../test/app'
import { givePhotos } from '../../../test/photos'
import { signInAs } from '../../../test/sign-in'
import { uploadRequisitionVoucherPictures, sendVouchers } from './submission'
import { requisitionVouchers, createVoucher, type Voucher, type VoucherRecord } from './voucher'
import VoucherForm from './VoucherForm.vue'

const kinds = ['T_WE_CHAT', 'SCAN_CODE', 'POS', 'TRANSFER_ACCOUNTS', 'CASH']
const banks = ['招商银行', '建设银行']

/** Checks the form, as a button of the screen around it does. */
let check: () => Voucher | undefined
const Editor = defineComponent(() => {
  const { known, signed, ...offered } = useView().extras as { known?: VoucherRecord; signed?: string }
  // The requisition rules allow no kind a negative amount. A test can name one in `signed` to try
  // this.
  const kindOf = (code: string) => {
    const kind = requisitionVouchers.kindOf(code)
    return code === signed ? { ...kind, isSigned: true as const } : kind
  }
  const voucher = reactive(createVoucher(known))
  const form = useTemplateRef<InstanceType<typeof VoucherForm>>('form')
  check = () => form.value!.check()
  return () => h(VoucherForm, { ref: 'form', voucher, rules: { ...requisitionVouchers, kindOf }, ...offered })
})
registerScreens({ editor: page(async () => ({ default: Editor })) })

/**
 * Returns nothing if the voucher is complete. Otherwise the failed check has just shown a toast
 * that names the first gap.
 */
const missingText = () => (check() ? undefined : toasts[0]?.text)

async function openForm(known?: VoucherRecord, offered: object = { kinds, banks }) {
  const { open, user } = await startTestApp()
  const view = await open({ view: 'editor', extrasobj: { known, ...offered } })
  const field = (name: string) => view.findByPlaceholderText<HTMLInputElement>(name)
  return {
    field,
    type: async (name: string, text: string) => user.type(await field(name), text),
    tap: async (text: string) => user.click(await screen.findByText(text)),
    open: async (name: string) => user.click(await field(name)),
  }
}

test('whoever saves too early is led through the form, and a POS picture bears the serial number', async () => {
  const { field, type, tap } = await openForm()
  await field('选择收款方式')
  // A failed check also opens the chooser for the gap. That is why the test can tap "POS", and
  // later confirm the date, without opening a field first.
  expect(missingText()).toBe('请选择收款方式')
  // T_WE_CHAT is among the offered kinds, but the user can't choose a payment made online by hand.
  expect(screen.queryByText('微信(通联)')).toBeNull()
  await tap('POS')
  expect(missingText()).toBe('请选择收款日期')
  await tap('确认')
  // A lone point isn't an amount. The 5 typed next is added to it, which gives ".5".
  await type('输入收款金额', '.')
  expect(missingText()).toBe('请输入收款金额')
  await type('输入收款金额', '5')
  // The check removes the space, and the picture's file gets the cleaned number as its name: "0012
  // 34" becomes 001234.jpg.
  await type('输入POS流水', '0012 34')
  expect(missingText()).toBe('请上传凭证')
  await tap('相册')
  await givePhotos('receipt.jpg')
  await vi.waitFor(() =>
    expect(check()).toEqual({
      payType: 'POS',
      payTime: formatMoment(),
      money: '.5',
      beneficiaryBank: '',
      posNumber: '001234',
      remark: '',
      photoUrl: expect.stringMatching(/^_doc\/.+\/001234\.jpg$/),
    }),
  )
})

test('what another kind of voucher had stays in the form, but is not saved', async () => {
  // "TRANSFER" is another spelling of TRANSFER_ACCOUNTS: `voucherKindCode` takes the first known
  // code that starts with the matched part. The amount comes as a number and becomes text.
  const known = {
    payType: 'TRANSFER',
    payTime: '2026-03-05',
    money: 120.5,
    posNumber: '7',
    photoUrl: undefined,
  }
  const { field, tap, open } = await openForm(known)
  expect((await field('选择收款方式')).value).toBe('转账')
  expect(missingText()).toBe('请选择收款银行')
  await tap('建设银行')
  await open('选择收款方式')
  await tap('现金')
  // Cash has neither a bank nor a number, so `withoutUnusedFields` empties both in the result.
  expect(check()).toMatchObject({ payType: 'CASH', money: '120.5', beneficiaryBank: '', posNumber: '' })
  await open('选择收款方式')
  await tap('扫码')
  // The bank is back because the check emptied only the copy that it returned, not the voucher in
  // the form.
  expect((await field('选择收款银行')).value).toBe('建设银行')
  expect(missingText()).toBe('请上传凭证')
})

test('only some kinds of payments can be below zero', async () => {
  const known = { payType: 'CASH', payTime: '2026-03-05' }
  const { field, type, tap, open } = await openForm(known, { kinds, banks, signed: 'CASH' })
  // Only the leading minus and two decimals survive: the second minus and the 5 are dropped.
  await type('输入收款金额', '-1-2.345')
  expect(check()).toMatchObject({ money: '-12.34' })
  await open('选择收款方式')
  await tap('扫码')
  expect(await readAlert()).toBe('"扫码"不能输入负数，请重新输入金额！')
  expect((await field('输入收款金额')).value).toBe('')
  // For a kind without negative amounts, the field ignores the minus while the user types.
  await type('输入收款金额', '-5')
  expect((await field('输入收款金额')).value).toBe('5')
})

test('a payment made online needs no more than it has, and without kinds and banks the user learns whom to ask', async () => {
  const known = { payType: 'T_ALIPAY', payTime: '2026-03-05', money: '80', remark: '定金' }
  const { field, open } = await openForm(known, { kinds: ['T_ALIPAY'], banks: [] })
  expect((await field('选择收款方式')).value).toBe('支付宝(通联)')
  // For online kinds the bank and the picture are optional, so the check passes without them.
  expect(check()).toMatchObject(known)
  // The only offered kind is an online one, which counts as having nothing to choose from.
  await open('选择收款方式')
  expect(await readAlert()).toBe('没有配置可选收款方式，请联系管理员配置！')
  await open('选择收款银行')
  expect(await readAlert()).toBe('没有配置可选银行信息，请更换其他收款方式或联系管理员！')
})

test('vouchers go to the server together, and only with all their pictures', async () => {
  const { world, sent } = await startTestApp()
  await signInAs('franchise')
  const photo = () => new Blob(['photo'], { type: 'image/jpeg' })
  const common = { orderNo: 'YHD202600021', payTime: '2026-03-05', money: '10' }
  const local = await savePictureInApp(photo(), '88')
  // Only the first two pictures are still on the phone. The others have an address with "http", or
  // there is no picture, so the upload skips them.
  const vouchers = [
    { ...common, payType: 'POS', posNumber: '88', photoUrl: local },
    { ...common, payType: 'SCAN', photoUrl: await savePictureInApp(photo(), '88') },
    { ...common, payType: 'POS', posNumber: '99', photoUrl: 'https://example.com/old.jpg' },
    { ...common, payType: 'T_QUICK', photoUrl: 'https://example.com/quick.jpg' },
    { ...common, payType: 'ST_PRE_DEPOSIT' },
  ]
  const mark = vi.fn<(place: number) => void>()
  const path = '/app/jms/order/submit/credentials/order'

  world.answer('/app/goods/uploadImg', { delay: 1 })
  // One of the two uploads fails. The test leaves open which one, so the alert may name group 1 or
  // 2.
  world.answer('/app/goods/uploadImg', { status: 500 })
  await expect(uploadRequisitionVoucherPictures(vouchers, mark)).rejects.toThrow()
  expect(await readAlert()).toMatch(/^第[12]组凭证：图片上传失败/)
  expect(mark).toHaveBeenCalledOnce()

  await uploadRequisitionVoucherPictures(vouchers)
  // Two successful uploads and one failed attempt make three. A voucher that already has its
  // server address isn't uploaded again.
  expect(sent('/app/goods/uploadImg')).toHaveLength(3)
  await sendVouchers('submit', 'YHD202600021', vouchers)
  const [{ paymentInformation, ...fields } = {}] = sent(path)
  expect(fields).toMatchObject({ mainPurchaseNo: 'YHD202600021', type: 'AUDIT' })
  const entries = JSON.parse(paymentInformation!) as Record<string, string>[]
  // The number for a POS picture that was already on the server is the typed 99, while for other
  // kinds it is the file name, "quick". ST_PRE_DEPOSIT goes back unchanged: "DEPOSIT" contains
  // "POS", but `knownCode` accepts that only at the start or after an underscore.
  expect(entries.map(entry => [entry.payType, entry.transferNumber, entry.photoUrl])).toEqual([
    ['POS', '88', expect.stringMatching(/^http/)],
    ['SCAN_CODE', '88', expect.stringMatching(/^http/)],
    ['POS', '99', 'https://example.com/old.jpg'],
    ['T_QUICK', 'quick', 'https://example.com/quick.jpg'],
    ['ST_PRE_DEPOSIT', '', ''],
  ])
  // After a successful upload the copy on the phone is deleted, so its old path can't be read any
  // more.
  await expect(readFile(local)).rejects.toThrow()
})
