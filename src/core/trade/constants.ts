import { Capacitor } from '@capacitor/core'

/** What an art-paint payment is for. "REPLENISHMENT_ORDER" only occurs in old records. */
export type ArtPaintPayment =
  'INTENT_ORDER' | 'DEPOSIT_ORDER' | 'FIRST_ORDER' | 'TAIL_ORDER' | 'REPLENISHMENT_ORDER'

/** Goods that stand for a deposit: for the effects of an intent order, and for product coupons. */
export const intentDepositSku = 'XIAOGUO-DJ'
export const couponDepositSku = 'QDR-DJ'

/** The sample boards of a proofing order. `price` is in yuan for one board. The first is the default. */
export const sampleBoards = [
  {
    id: 'spec1',
    material: '柔性样板',
    price: '40',
    unit: '张',
    size: '290mm*420mm',
    size2: 'A3尺寸',
    desc: '290mm*420mm(柔性样板)',
  },
  {
    id: 'spec4',
    material: '精装板',
    price: '45',
    unit: '张',
    size: '280mm*205mm*85mm',
    size2: '',
    desc: '280mm*205mm*85mm(精装板)',
  },
  {
    id: 'spec2',
    material: '雪弗板',
    price: '45',
    unit: '张',
    size: '290mm*420mm',
    size2: 'A3尺寸',
    desc: '290mm*420mm(雪弗板)',
  },
  {
    id: 'spec3',
    material: '雪弗板',
    price: '60',
    unit: '张',
    size: '600mm*800mm*13mm',
    size2: '',
    desc: '600mm*800mm*13mm(雪弗板)',
  },
]

export const artGoodsUnit = '平米'
/**
 * Areas of this size (in m²) or more are refused. If the height or width of a mural reaches `muralSizeLimit` (in cm),
 * the user is asked to check it.
 */
export const areaLimit = 99999999
export const muralSizeLimit = 9999999

// Texts that several screens show

export const sharedOrderTitle = '您在Quendry购买的商品订单已生成，请确认付款！'
export const descCreditMoney = '2020年1月1日启用'
export const storeDepositSuspended = '临时暂停使用'
/** Stands between the characters of a label with two characters, to make it as wide as one with four. */
export const shortLabelGap = '\u00a0'.repeat(Capacitor.getPlatform() === 'ios' ? 6 : 9)
