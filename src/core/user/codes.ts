// Codes in the records of staff. The server can also send codes that are missing here, so each rule needs an
// answer for them.

/** The codes of branch companies and business units. */
export const companies = {
  ashcombe: 'ASC001',
  /** The city of Eastmere. Its outer districts have a company of their own. */
  eastmere: 'PCC001',
  eastmereDistricts: 'EMC001',
  norwell: 'NWC001',
  norwellDelivery: 'NWPSC001',
  /** Quendry's direct stores. `formerQuendry` is their older code. */
  quendry: 'QDRC01',
  formerQuendry: 'QDR002',
  sichuan: 'SCC001',
  /** The building-materials hall of the Sichuan branch. */
  sichuanHall: 'SCJCGYW',
  chengduDecoration: 'ZOD001',
  zhengzhou: 'ZZC001',
  zhengzhouDecoration: 'ZZJZC001',
  zhengzhouWestvale: 'ZZWV001',
  westvale: 'WVSYB001',
  tarnwick: 'TWK001',
  shaanxi: 'ZUR001',
  guizhou: 'GZC001',
  chongqing: 'CQC001',
  novalith: 'NVL001',
  solenne: 'SNSYB001',
  /** The group to which the companies belong. */
  ravelstone: 'RVSTGCB001',
} as const

export type Company = keyof typeof companies
export type CompanyCode = (typeof companies)[Company]

export type SellerType =
  | 'SELLER'
  | 'SUPERVISOR' // the head of a store; in a decoration company, the buyer
  | 'MANAGER'
  | 'DESIGNER'
  | 'REGION_MANAGER'
  | 'REGION_SUPERVISOR'
  | 'BRANCH_GENERAL_MANAGER'
  | 'OPERATION_MANAGER'
  | 'FINANCE_MANAGER'
  | 'FINANCE_DIRECTOR'
  | 'COMPANY_BOSS' // the boss of a decoration company
  | 'WORKING_GROUP' // a worker of a decoration company

export type PostType =
  | 'SALES_POST_STORE'
  | 'SALES_POST_RETAIL' // sales to shops and other channels
  | 'SALES_POST_HOME' // sales to decoration companies
  | 'MANAGEMENT_POST'
  | 'FUNCTIONAL_POSITION'
  | 'DELIVERY_CENTER'

export type PositionType =
  | 'YYJL' // 运营经理
  | 'YYZG' // 运营主管
  | 'CWJL' // 财务经理
  | 'CWZG' // 财务主管
  | 'KJ' // 会计
  | 'KJZG' // 会计主管
  | 'CN' // 出纳
  | 'SY' // 收银
  | 'DDZY'
  | 'XZGL'
  | 'CPJL'
  | 'MDGLJL'
  | 'JFZX_ZJ' // 交付中心总监
  | 'JFZX_DDY' // 交付中心调度员
  | 'GZ' // 交付中心工人
  | 'XMJL' // 项目经理
