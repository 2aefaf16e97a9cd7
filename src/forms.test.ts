/*
 * Opens many forms as different users and checks that leaving an untouched form raises no
 * question, while leaving one with an entry does. Each row of the table names the user, the form,
 * its arguments and the entry to make. The test goes through each form twice: first it turns back
 * without an entry, then it opens the form again, taps and types as the row says, and turns back
 * once more. Both rounds must end with an empty view stack.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { screen, startTestApp } from '../test/app'
import { storePosition, setPosition } from '../test/position'
import { signInAs } from '../test/sign-in'
import { turnBack } from '../test/turn-back'
import { prepareContract } from '@/contracts/contract'
import { store } from '@/platform/store'
import { viewStack, type PathOptions } from '@/platform/views'

beforeEach(() => setPosition(storePosition))

/**
 * Forms take the customer in different shapes: as this object, as the JSON text below, or as its
 * fields spread beside that text.
 */
const customer = { cusId: 4002, cusType: 6, name: '王建国', mobile: '13800004002' }
const cusInfo = JSON.stringify(customer)
const withoutTags = { cusid: 4007, cusType: '6' }
/**
 * The amount typed by the test is 13, which stays below `maxMoney`.
 */
const stores = { title: '报销客户', list: [{ id: 1, name: '一店' }], several: true, maxMoney: 500 }
const contractDetail = prepareContract({
  surplusSelfTakeNum: 1,
  contractGoodsResponseList: [{ gid: 11, skuName: '面漆', remainQty: 500, isDelist: true }],
})
/**
 * The surcharge's name must match the text that its row taps after opening the list.
 */
const surcharges = {
  selectItemList: [],
  surchargeList: [{ surchargeName: '远程费' }],
  brandTypeList: ['MV'],
  isEdit: true,
}
const inspection = {
  newTitle: '派工记录',
  dic: {},
  orderInfo: { status: 'PENDING_INSPECTION' },
  isEditType: 'isEditTime',
}
const ownAccount = { fromView: 'sellerPreDepositb' }

/** The user, the form, what the user taps there, and the field in which the user then types. */
type Row = [as: string, form: string, extrasobj: object, taps: string[], hint?: string]

// The first tap text of a row must be visible as soon as the form is open, since the test waits
// for it. Later texts may appear through the taps before them. A hint beside taps is looked up
// after these, and a row without a hint makes its entry by tapping alone.
test.each<Row>([
  ['seller', 'page/guide/myCustomerRegister', { type: 'add-cus' }, ['女']],
  ['seller', 'page/guide/myCustomerRegister', { type: 'edit-cus', cusInfo: customer }, [], '输入会员姓名'],
  ['seller', 'page/guide/customerHomeInfo', withoutTags, ['为Ta添加标签吧！', '爱环保']],
  ['seller', 'page/guide/customerHomeInfo', withoutTags, ['为Ta添加标签吧！'], '请输入标签（不超过6个字）'],
  ['zhengzhou', 'page/guide/serviceLogDetail', {}, ['小装']],
  ['zhengzhou', 'page/guide/serviceLogDetail', { recordId: '7001' }, ['编辑', '小装']],
  ['channel', 'page/guide/intentionCustomerDetail', { tempId: 9201 }, ['编辑', '女']],
  ['channel', 'page/guide/intentionCusVisit', {}, ['微信']],
  ['seller', 'page/guide/visitMyCustomer2', { cusInfo }, [], '请输入备注内容'],
  ['seller', 'page/guide/visitMyCustomer2', { cusInfo }, ['拜访打卡', '上门']],
  ['seller', 'page/guide/visitMyCustomer', { ...customer, cusInfo }, [], '请输入备注内容'],
  [
    'seller',
    'page/guide/visitChooseCustom',
    { visitList: [{ memberName: '王建国', memberPhone: '13800004002' }] },
    ['重置'],
  ],
  ['seller', 'page/dailyStatistics/sellerLog', {}, [], '请输入'],
  ['seller', 'page/personal/teasing', {}, [], '请输入电话号码'],
  ['member', 'page/personal/oneSetup', {}, [], '请输入姓名'],
  ['seller', 'page/personal/edit_password', {}, [], '请输入原密码'],
  ['member', 'page/personal/editPhone', {}, [], '请输入手机号'],
  ['member', 'page/personal/addressAdd', {}, [], '收货人姓名'],
  ['visitor', 'reg', { phone: '13800000016' }, [], '请输入姓名'],
  ['visitor', 'forget_password', {}, [], '请输入手机号'],
  ['seller', 'page/guide/myBusinessCardEdit', { info: { id: 1, name: '张伟' } }, [], '输入QQ号'],
  ['seller', 'page/quotations/quotations', {}, ['清单']],
  ['seller', 'page/Audit/createActivity', {}, ['区域', '城北区域']],
  ['seller', 'page/Audit/createActivity', {}, ['开始日期', '确认']],
  ['seller', 'page/Audit/createReimbursement', { auditId: 8209 }, [], '请输入银行卡号'],
  ['seller', 'page/Audit/selectedAuditItem', stores, [], '报销金额'],
  ['monthly', 'page/manager/billList', {}, ['全选']],
  ['franchise', 'page/myJMSOrder/myJMSProofInfo', { voucher: { money: 5 } }, [], '输入收款金额'],
  ['seller', 'page/contractmanager/contractCart', { contractDetail }, ['全选']],
  ['seller', 'page/contractmanager/contractSelectedAddress', { list: [] }, [], '输入收货人姓名'],
  ['painter', 'page/artPaint/artPaintDoRecord', inspection, [], '备注信息（最大可输入字数120字）'],
  ['seller', 'page/artPaint/artPaintPolicy', surcharges, ['添加', '远程费'], '输入数量'],
  ['seller', 'page/proofing/proofing', {}, ['申请打样'], '选填'],
  ['seller', 'page/withdrawDeposit', ownAccount, [], '请输入申请人姓名'],
  ['member', 'page/personal/recharge', {}, [], '请输入充值金额'],
  ['seller', 'page/personal/rechargeShowCode', ownAccount, [], '请输入充值金额'],
  ['seller', 'page/guide/myPaymentCode', {}, [], '付款金额'],
  ['member', 'page/personal/integralExchange', {}, ['兑换']],
])(
  '%s is asked before he loses an entry in %s %o, and only then',
  async (as, view, extrasobj, taps, hint) => {
    const app = await startTestApp()
    await signInAs(as)
    store.set('permissionLocation', '1')
    const open = async () => {
      const form = await app.open({ view, extrasobj } as PathOptions)
      // The user's first tap. The app fills in some fields only after it.
      await app.user.click(document.body)
      // With taps in the row, the hint may not exist yet, so the first tap's text shows that the
      // form has loaded.
      await (hint && !taps.length ? form.findAllByPlaceholderText(hint) : form.findAllByText(taps[0]!))
      // Gives fields that are filled in after the first tap time to settle. Otherwise the test
      // could turn back before the app has filled them in, and a false question would go
      // unnoticed.
      await new Promise(resolve => setTimeout(resolve, 50))
      return form
    }
    // The first round makes no entry. Values that the app itself has filled in must not count as
    // the user's.
    await open()
    expect(await turnBack()).toBe(false)
    expect(viewStack).toEqual([])

    // The first round has closed the form, so the second needs a new one.
    const form = await open()
    // Searches the whole screen and not just the form, because a choice can appear in a popup
    // outside it. The first match is taken, as a text may occur several times.
    for (const text of taps) await app.user.click((await screen.findAllByText(text))[0]!)
    // The digits suit both text fields and fields for amounts or phone numbers.
    if (hint) await app.user.type((await form.findAllByPlaceholderText(hint))[0]!, '13')
    expect(await turnBack()).toBe(true)
    // The view may close a little after the question, so the stack is polled here, unlike in the
    // first round.
    await vi.waitFor(() => expect(viewStack).toEqual([]))
  },
)
