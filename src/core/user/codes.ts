// The code words of a staff member's record that the app's rules name. The server has more of them, so what depends on
// one needs an answer for all others.

/** Branch companies and business units, by the names that the app's rules have for them. */
export const companies = {
  ashcombe: 'ASC001',
  /** The city; the outer districts have a company of their own. */
  eastmere: 'PCC001',
  eastmereDistricts: 'EMC001',
  norwell: 'NWC001',
  norwellDelivery: 'NWPSC001',
  /** Quendry's direct stores, and how they were listed before. */
  quendry: 'QDRC01',
  formerQuendry: 'QDR002',
  sichuan: 'SCC001',
  /** The building-materials hall there. */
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
  /** The group. */
  ravelstone: 'RVSTGCB001',
} as const

export type Company = keyof typeof companies
export type CompanyCode = (typeof companies)[Company]

export type SellerType =
  | 'SELLER'
  | 'SUPERVISOR' // a store's head; of a decoration company, who buys for it
  | 'MANAGER'
  | 'DESIGNER'
  | 'REGION_MANAGER'
  | 'REGION_SUPERVISOR'
  | 'BRANCH_GENERAL_MANAGER'
  | 'OPERATION_MANAGER'
  | 'FINANCE_MANAGER'
  | 'FINANCE_DIRECTOR'
  | 'COMPANY_BOSS' // of a decoration company
  | 'WORKING_GROUP' // a decoration company's worker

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
