import { appsPaidWith } from '@/core/money/online-payment'

const ways: Partial<Record<string, string>> = {
  ...appsPaidWith,
  SCAN_CODE: '扫码',
  CASH: '现金',
  POS: 'POS',
  TRANSFER_ACCOUNTS: '转账',
  T_QUICK: '快捷支付(通联)',
  T_GATEWAY: '网关支付(通联)',
}

/** How money was paid in, by the server's codes. */
export const topUpWay = (payType: string) => ways[payType] && `${ways[payType]}充值`
