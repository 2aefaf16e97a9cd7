import { Capacitor } from '@capacitor/core'

/** What an art-paint payment is for. Records of the last kind are still listed, none is started any more. */
export type ArtPaintPayment =
  'INTENT_ORDER' | 'DEPOSIT_ORDER' | 'FIRST_ORDER' | 'TAIL_ORDER' | 'REPLENISHMENT_ORDER'

/** Goods that stand for a deposit: the art paint's intent deposit; paint, when coupons are bought with one. */
export const intentDepositSku = 'XIAOGUO-DJ'
export const couponDepositSku = 'QDR-DJ'

/** Sample boards of a proofing order, in yuan a sheet; the first is the default. */
export const proofingSpecList = [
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
/** From these on an area is refused, and a mural's height or width questioned. */
export const qdrMaxArea = 99999999
export const qdrMaxHeight = 9999999

// Texts that several screens show.

export const qdrShareOrderDetailTitle = '您在Quendry购买的商品订单已生成，请确认付款！'
/** Beside the credit limit, and beside a store's pre-deposit while it is switched off. */
export const descCreditMoney = '2020年1月1日启用'
export const descStorePreMoney = '临时暂停使用'
/** Between the characters of a label of two, so that it is as wide as one of four. */
export const contentSpaceTwo = '\u00a0'.repeat(Capacitor.getPlatform() === 'ios' ? 6 : 9)
