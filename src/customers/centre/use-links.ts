import { identities, userId } from '@/core/user'
import { withDefaultReason } from '@/core/server/refusals'
import { useAction } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { findDecorationCompanies } from '@/popups/decoration-companies'
import { pickCompanyManager } from '@/popups/tips'
import { useRedemptionCodeSms } from '@/popups/warrant-code'
import {
  isDecorationCompany,
  customerKinds,
  customerTypeForVisits,
  type Customer,
  type CustomerKind,
  type OtherSeller,
} from '../customer'
import type { RecordWithBalances } from './centre-record'

interface LinkedCustomer {
  cusId: Customer['cusId']
  kind: CustomerKind
  /** The name as the page shows it. */
  name: string
  record?: RecordWithBalances
  owner?: OtherSeller
}

/** Returns functions that open other screens about this customer. */
export function useCustomerLinks(customer: () => LinkedCustomer) {
  const view = useView()

  /** Opens all orders, or only those that wait for payment (1) or delivery (2). */
  function openOrders(type?: 1 | 2) {
    const { cusId, kind, name: cusName } = customer()
    const whose = isDecorationCompany(kind)
      ? { type: 'cuspg' as const, storeid: cusId }
      : { type, lookCusid: cusId }
    view.open({ view: 'page/personal/myOrderList', extrasobj: { ...whose, cusName, isNoButton: 1 } })
  }

  function openReturns(type?: 'pingjia') {
    const { cusId: lookCusid, name: cusName } = customer()
    view.open({ view: 'page/personal/myOrderRTList', extrasobj: { type, lookCusid, cusName, isNoButton: 1 } })
  }

  /**
   * Starts a visit to the user's own customer. For another seller's customer, it opens the records of visits instead.
   */
  function openVisits() {
    const { cusId, kind, record, owner } = customer()
    if (owner) {
      const memberType = customerTypeForVisits(kind)
      const cusInfo = { memberId: cusId, memberName: record?.name, memberPhone: record?.mobile, memberType }
      return view.open({ view: 'page/guide/visitMyCustomerList', extrasobj: { cusInfo } })
    }
    const extrasobj = { cusInfo: record && JSON.stringify(record) }
    return view.open({ view: 'page/guide/visitMyCustomer2', id: 'visitMyCustomer', extrasobj })
  }

  function openFormerVisits() {
    const { cusId, kind: cusType, record } = customer()
    const extrasobj = { cusInfo: record && JSON.stringify(record), cusId, cusType }
    view.open({ view: 'page/guide/visitMyCustomer', extrasobj })
  }

  function openPoints(screen: 'integralInfo' | 'integralLevel') {
    const { cusId, kind: cusType, name: cusName, owner: sellerInfo } = customer()
    const extrasobj = { cusId, cusName, cusType, fromView: 'customerHome' as const, sellerInfo }
    view.open({ view: `page/personal/${screen}`, extrasobj })
  }

  const openHistory = (cusId: number | string, cusType: number | string, cusName: string) =>
    view.open({ view: 'page/history', extrasobj: { cusId, cusType, cusName } })

  /**
   * Opens the goods that the customer has looked at. For a decoration company, these are the goods of one of its
   * project managers.
   */
  const { run: openBrowsed } = useAction(async () => {
    const { cusId, kind, name, owner } = customer()
    if (!isDecorationCompany(kind)) return openHistory(cusId, identities.member, name)
    const seller = owner?.empId ?? userId()
    const none = `没有找到【${name}】装饰公司的项目经理信息！`
    const found = findDecorationCompanies({ userId: seller, storeId: cusId })
    const companies = await view.still(withDefaultReason(found, none))
    const company = companies?.list?.find(({ employeeVOList }) => employeeVOList?.length)
    if (!company) return toast(none)
    const people = company.employeeVOList!
    const manager = people.length > 1 ? await pickCompanyManager(view, company) : people[0]
    return manager && openHistory(manager.id, identities.projectManager, `${name}-${manager.name}`)
  })

  const openCredit = () => {
    const { record: cusInfo, owner: sellerInfo } = customer()
    view.open({ view: 'page/manager/backMoney', extrasobj: { cusInfo, sellerInfo } })
  }

  const openGoods = (goodId: number | string) =>
    view.open({ view: 'page/goodsDetails', extrasobj: { goodId, isCustomerHome: true } })

  const { run: send } = useRedemptionCodeSms()

  /**
   * Shows the staff of a decoration company. If the user chooses one of them, a redemption code (核销码) is sent to this
   * person.
   */
  const { run: openStaff } = useAction(async (titleName: string) => {
    const { cusId, record, owner: sellerInfo } = customer()
    const extrasobj = { titleName, infoDic: record ?? { cusId }, sellerInfo }
    const manager = await view.ask({ view: 'sellerChooseCustom', extrasobj })
    if (manager) await send({ userId: manager.id, identityType: identities.projectManager })
  })

  /** Sends a redemption code, with which the customer can use coupons. */
  function sendCode() {
    const { cusId, kind } = customer()
    return kind === customerKinds.smallFirm
      ? openStaff('请选择装饰公司员工')
      : send({ userId: cusId, identityType: kind })
  }

  return {
    openOrders,
    openReturns,
    openVisits,
    openFormerVisits,
    openPoints,
    openBrowsed,
    openCredit,
    openGoods,
    openStaff,
    sendCode,
  }
}
