import { drawingUrl } from '../drawings'
import type { BalanceAccount, ChangeFacts } from './balances'

// Example changes of balances. The example orders add more.

const posPayment = {
  changeOrderType: 'JMS',
  isView: true,
  beneficiaryBank: '建设银行成都分行',
  photoUrl: drawingUrl('card', 'b0c4de', '付款凭证'),
} as const

/** The changes of each account, with the hours since then. */
export const earlierChanges: [
  BalanceAccount,
  hoursAgo: number,
  money: number,
  facts?: Partial<ChangeFacts>,
][] = [
  ['member 600', 900, 1000, { payType: 'T_WE_CHAT' }],
  ['member 600', 500, 580.5, { payType: 'T_ALIPAY' }],
  ['member 600', 300, -300, { type: '余额转出' }],
  ['deposit 600', 200, 2000, { promotionId: 11 }],
  ['gift 600', 200, 200, { promotionId: 11 }],
  ['member 4001', 900, 350],
  ['member 4003', 900, 2400],
  ['deposit 4003', 600, 5000, { promotionId: 11 }],
  ['gift 4003', 600, 500, { promotionId: 11 }],
  ['deposit 4003', 500, 10000, { promotionId: 12 }],
  ['gift 4003', 500, 1500, { promotionId: 12 }],
  ['deposit 4004', 600, 2000, { promotionId: 11 }],
  ['gift 4004', 600, 200, { promotionId: 11 }],
  ['firm 30001', 700, 5000, { payType: 'T_GATEWAY' }],
  ['firm 30001', 90, 200, { payType: 'T_WE_CHAT' }],
  ['fund 30001', 700, 3000, { type: '签约额度增加' }],
  ['fund 30002', 9000, 20000, { type: '签约额度增加' }],
  ['fund 30002', 900, 1074.06, { type: '账单还款' }],
  ['firm 30002', 800, 5000, { payType: 'T_GATEWAY' }],
  ['rebate 30001', 700, 460, { type: '现金返利' }],
  ['store 297', 700, 12000, { payType: 'TRANSFER_ACCOUNTS' }],
  ...Array.from({ length: 25 }, (_, week): (typeof earlierChanges)[number] => [
    'store 301',
    168 * week + 40,
    800,
    { payType: week % 3 ? 'TRANSFER_ACCOUNTS' : 'POS', remarks: week % 3 ? undefined : '门店营业款' },
  ]),
  ['seller 100', 700, 300, { payType: 'CASH', orderNumber: 'CZ202600001' }],
  [
    'seller 100',
    60,
    300,
    {
      payType: 'T_ALIPAY',
      orderNumber: 'CZ202600002',
      customerName: '4001,王女士,13800004001',
      remarks: '客户转来的材料款',
    },
  ],
  ['limit 100', 900, 3000, { type: '固定额度调整' }],
  ['limit 100', 500, 500, { type: '临时额度调整' }],
  ['limit 104', 700, 5000, { type: '固定额度调整' }],
  ['limit 116', 700, 3000, { type: '固定额度调整' }],

  // The balance of seller 117 is negative: an order cost more than both top-ups.
  ['seller 117', 192, 600, { payType: 'T_ALIPAY', orderNumber: 'CZ202600003' }],
  ['seller 117', 144, 500, { payType: 'T_WE_CHAT', orderNumber: 'CZ202600004' }],

  // The franchise store 20011 pays for goods from the company, and gets a part of their price back.
  ['store 20011', 700, 10000, { payType: 'TRANSFER_ACCOUNTS' }],
  [
    'store 20011',
    500,
    3000,
    {
      payType: 'POS',
      orderNumber: 'YHD202600011',
      requisition: { ...posPayment, posNumber: '260104889301' },
    },
  ],
  [
    'store 20011',
    499,
    -6200,
    { type: '订单消费', orderNumber: 'YHD202600011', requisition: { changeOrderType: 'JMS' } },
  ],
  ['store 20011', 300, 860, { type: '经销差价', orderNumber: 'FL202600005' }],
  ['store 20011', 120, 340, { type: '费用报销', orderNumber: 'BX202600007', remarks: '门头灯箱制作' }],
  ['goods 20011', 400, 1500, { type: '货返', orderNumber: 'HF202600002', remarks: '季度任务达成' }],
  ['goods 20011', 200, -620, { type: '货返抵扣', orderNumber: 'HF202600003' }],
]
