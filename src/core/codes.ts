// The code words of a staff member's record that the app's rules name. The server has more of them, so what depends on
// one needs an answer for all others.

/** Branch companies and business units. */
export type CompanyCode =
  | 'ASC001' // Ashcombe
  | 'PCC001' // Eastmere, city
  | 'EMC001' // Eastmere, outer districts
  | 'NWC001' // Norwell
  | 'NWPSC001' // Norwell's delivery centre
  | 'QDRC01' // Quendry's direct stores
  | 'QDR002' // the same, no longer used
  | 'ZOD001' // home decoration in Chengdu
  | 'SCJCGYW' // building-materials hall in Sichuan
  | 'SCC001' // Sichuan
  | 'ZZC001' // Zhengzhou
  | 'ZZJZC001' // home decoration in Zhengzhou
  | 'WVSYB001' // Westvale
  | 'ZZWV001' // Westvale in Zhengzhou
  | 'TWK001' // Tarnwick
  | 'ZUR001' // Shaanxi
  | 'GZC001' // Guizhou
  | 'CQC001' // Chongqing
  | 'NVL001' // Novalith
  | 'SNSYB001' // Solenne
  | 'RVSTGCB001' // Ravelstone, the group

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
