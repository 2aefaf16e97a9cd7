import { confirm } from '@/platform/dialogs'
import type { Asker } from '@/platform/use-view'
import type { Designer } from './people/designers'
import type { ChosenSeller, Seller, SellerRole } from './people/sellers'

// Lets the user choose a person for an order or a search.

export interface SellerQuestion<Role extends SellerRole = SellerRole> {
  doType: Role
  /** What he is called; "服务经理/方案设计师" can be several. */
  title?: string
  designerInfoDic?: Partial<ChosenSeller> & { list?: ChosenSeller[]; empId?: number }
  /** Offers the user himself, too. */
  withMyself?: boolean
}

interface SellerAnswers {
  /** Several are joined in each field; `list` has them one by one. */
  chooseSeller: ChosenSeller & { list?: ChosenSeller[] }
  chooseDealSeller: ChosenSeller
  chooseCusSeller: Seller & { cusId: number; cusName: string; cusPhone: string }
}

export const pickSeller = <Role extends SellerRole>(view: Asker, question: SellerQuestion<Role>) =>
  view.ask({ view: 'page/artPaint/chooseDesigner', extrasobj: question }) as Promise<
    SellerAnswers[Role] | undefined
  >

export interface DesignerQuestion {
  doType?: undefined
  title?: string
  designerInfoDic?: Partial<Designer>
  /** Offers the project managers of decoration companies, too. */
  withCompanies?: boolean
}

/** Who brought a customer. One who was added just now has no store yet. */
export const pickDesigner = (view: Asker, question: DesignerQuestion) =>
  view.ask({ view: 'page/artPaint/chooseDesigner', extrasobj: question }) as Promise<
    Partial<Designer> | undefined
  >

/** For an order without one. "yes": choose first; "no": submit without; dismissed: neither, the user stays where he is. */
export const askWhetherToChoose = (caption: string) =>
  confirm(`您还没有选择【${caption}】，是否继续提交？`, { yes: '去选择', no: '继续提交' })
