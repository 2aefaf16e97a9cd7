import { pointsEnd } from './accounts'

/** The rules of points and levels in short, as an article. */
export const policyArticle = () => `
<h3>积分</h3>
<p>会员和小型装饰公司在门店购买商品后获得积分，各门店的积分分别累计。退货时，相应的积分会扣回。</p>
<p>当前积分有效期至${pointsEnd()}，请在到期前使用。冻结的积分暂时不能兑换。</p>
<h3>兑换</h3>
<p>积分可以兑换该门店的运费抵扣券、商品现金抵扣券和礼品。礼品可以到门店领取，也可以快递到家。</p>
<h3>会员等级</h3>
<p>等级由低到高为普通、银牌、金牌、钻石、铂金和黑金，升级后可获赠升级礼包。</p>
<p>钻石及以上等级的会员需要完成实名认证。</p>`
