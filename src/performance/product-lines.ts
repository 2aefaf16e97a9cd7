import type { SalesProductLine } from './figures'

// The product lines, with the fields in which the server reports them for stores and franchise stores.

export const productLines: SalesProductLine[] = [
  {
    code: 'TL',
    title: 'Harlund漆-涂料',
    target: 'targetSales',
    amount: 'finishSales',
    order: 'price',
    workers: 'gqPrimaryTessaryMoney',
  },
  {
    code: 'MVTL',
    title: 'Morvane-涂料',
    target: 'mvtltargetSales',
    amount: 'mvtlfinancialSales',
    order: 'mvtlfPrice',
  },
  {
    code: 'WVTL',
    title: 'Westvale-涂料',
    target: 'wvtltargetSales',
    amount: 'wvtlfinancialSales',
    order: 'wvtlfPrice',
    workers: 'wvPrimaryTessaryMoney',
  },
  {
    code: 'ZPCL',
    title: 'Harlund漆-找平',
    target: 'zpTargetSales',
    amount: 'zpFinishSales',
    order: 'zpPrice',
  },
  {
    code: 'MV',
    title: '效果-Morvane艺术漆',
    target: 'mvTargetSales',
    amount: 'mvFinishSales',
    order: 'mvPrice',
    workers: 'mvPrimaryTessaryMoney',
  },
  {
    code: 'QDRXG',
    title: '效果-公装艺术漆',
    target: 'qdrxgTargetSales',
    amount: 'qdrxgFinishSales',
    order: 'qdrxgPrice',
  },
  {
    code: 'WV',
    title: '效果-Westvale',
    target: 'wvTargetSales',
    amount: 'wvFinishSales',
    order: 'wvPrice',
  },
  {
    code: 'SN',
    title: '效果-主题墙绘',
    target: 'snTargetSales',
    amount: 'snFinishSales',
    order: 'snPrice',
  },
  {
    code: 'YJ',
    title: '效果-原浆',
    target: 'yjTargetSales',
    amount: 'yjFinishSales',
    order: 'yjPrice',
  },
  {
    code: 'QDR',
    title: 'Quendry-辅料',
    target: 'qdrTargetSales',
    amount: 'qdrFinishSales',
    order: 'qdrPrice',
  },
  { code: 'TSF', title: '调色费', target: 'tsfTargetSales', amount: 'tsfFinishSales', order: 'tsfPrice' },
  {
    code: 'FWF',
    title: '服务费',
    target: 'fwfTargetSales',
    amount: 'fwfFinishSales',
    order: 'fwfPrice',
    noRate: true,
  },
]
