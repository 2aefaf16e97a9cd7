import { askYesOrNo } from '@/platform/dialogs'
import type { Asker } from '@/platform/use-view'
import type { Designer } from './people/designers'
import type { ChosenSeller, StoreSeller, SellerRole } from './people/sellers'

// Functions that let the user choose a person for an order or a search.

export interface SellerQuestion<Role extends SellerRole = SellerRole> {
  doType: Role
  /** The person's role, as the page's title names it. With "服务经理/方案设计师", the user can choose several people. */
  title?: string
  designerInfoDic?: Partial<ChosenSeller> & { list?: ChosenSeller[]; empId?: number }
  withMyself?: boolean
}

interface SellerAnswers {
  /**
   * With several sellers, the `assistEmp…` fields contain the values of all of them, and the store is that of the last
   * one. `list` contains each seller separately.
   */
  chooseSeller: ChosenSeller & { list?: ChosenSeller[] }
  chooseDealSeller: ChosenSeller
  chooseCusSeller: StoreSeller & { cusId: number; cusName: string; cusPhone: string }
}

export const pickSeller = <Role extends SellerRole>(view: Asker, question: SellerQuestion<Role>) =>
  view.ask({ view: 'page/artPaint/chooseDesigner', extrasobj: question }) as Promise<
    SellerAnswers[Role] | undefined
  >

export interface DesignerQuestion {
  doType?: undefined
  title?: string
  designerInfoDic?: Partial<Designer>
  /** The page also offers the project managers of decoration companies. */
  withCompanies?: boolean
}

/**
 * Lets the user choose the designer, which is the person who has brought a customer. If the user adds a new designer
 * there, the answer names no store.
 */
export const pickDesigner = (view: Asker, question: DesignerQuestion) =>
  view.ask({ view: 'page/artPaint/chooseDesigner', extrasobj: question }) as Promise<
    Partial<Designer> | undefined
  >

/**
 * Asks the user what to do with an order that lacks a person. `role` is what the user calls this person, such as
 * "服务经理". "yes": choose the person first. "no": submit the order without one. "dismissed": don't submit the order.
 */
export const askWhetherToChooseBeforeSubmitting = (role: string) =>
  askYesOrNo(`您还没有选择【${role}】，是否继续提交？`, { yes: '去选择', no: '继续提交' })
