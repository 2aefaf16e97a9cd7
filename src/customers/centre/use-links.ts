import { identities, userId } from '@/core/user'
import { saidIfRefused } from '@/core/server/refusals'
import { useAction } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { findDecorationCompanies } from '@/popups/decoration-companies'
import { pickManager } from '@/popups/tips'
import { useCodeSending } from '@/popups/warrant-code'
import { isFirm, kinds, visitCodeOf, type Customer, type Kind, type Owner } from '../customer'
import type { CentreRecord } from './centre-record'

interface Linked {
  cusId: Customer['cusId']
  kind: Kind
  /** As the page shows it. */
  name: string
  record?: CentreRecord
  owner?: Owner
}

/** What leads on from the page of a customer. */
export function useLinks(customer: () => Linked) {
  const view = useView()

  /** All of them, or those that wait for the same. */
  function openOrders(type?: 1 | 2) {
    const { cusId, kind, name: cusName } = customer()
    const whose = isFirm(kind) ? { type: 'cuspg' as const, storeid: cusId } : { type, lookCusid: cusId }
    view.open({ view: 'page/personal/myOrderList', extrasobj: { ...whose, cusName, isNoButton: 1 } })
  }

  function openReturns(type?: 'pingjia') {
    const { cusId: lookCusid, name: cusName } = customer()
    view.open({ view: 'page/personal/myOrderRTList', extrasobj: { type, lookCusid, cusName, isNoButton: 1 } })
  }

  /** Who visits his own customer begins there; of a colleague's he reads the records. */
  function openVisits() {
    const { cusId, kind, record, owner } = customer()
    if (owner) {
      const memberType = visitCodeOf(kind)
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

  /** A decoration company looks at goods through its people. */
  const { run: openBrowsed } = useAction(async () => {
    const { cusId, kind, name, owner } = customer()
    if (!isFirm(kind)) return openHistory(cusId, identities.member, name)
    const seller = owner?.empId ?? userId()
    const none = `没有找到【${name}】装饰公司的项目经理信息！`
    const found = findDecorationCompanies({ userId: seller, storeId: cusId })
    const companies = await view.still(saidIfRefused(found, none))
    const company = companies?.list?.find(({ employeeVOList }) => employeeVOList?.length)
    if (!company) return toast(none)
    const people = company.employeeVOList!
    const manager = people.length > 1 ? await pickManager(view, company) : people[0]
    return manager && openHistory(manager.id, identities.projectManager, `${name}-${manager.name}`)
  })

  const openCredit = () => {
    const { record: cusInfo, owner: sellerInfo } = customer()
    view.open({ view: 'page/manager/backMoney', extrasobj: { cusInfo, sellerInfo } })
  }

  const openGoods = (goodId: number | string) =>
    view.open({ view: 'page/goodsDetails', extrasobj: { goodId, isCustomerHome: true } })

  const { run: send } = useCodeSending()

  /** The people of a decoration company. With a question as title, one of them is chosen. */
  const { run: openStaff } = useAction(async (titleName: string) => {
    const { cusId, record, owner: sellerInfo } = customer()
    const extrasobj = { titleName, infoDic: record ?? { cusId }, sellerInfo }
    const manager = await view.ask({ view: 'sellerChooseCustom', extrasobj })
    if (manager) await send({ userId: manager.id, identityType: identities.projectManager })
  })

  /** Has a code sent by which he can use his coupons. */
  function sendCode() {
    const { cusId, kind } = customer()
    return kind === kinds.smallFirm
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
