import { appNameByPayType } from '@/core/money/online-payment'

const ways: Partial<Record<string, string>> = {
  ...appNameByPayType,
  SCAN_CODE: '扫码',
  CASH: '现金',
  POS: 'POS',
  TRANSFER_ACCOUNTS: '转账',
  T_QUICK: '快捷支付(通联)',
  T_GATEWAY: '网关支付(通联)',
}

/** Returns how money was paid in, such as "现金充值". Returns nothing if the server's code is unknown. */
export const topUpWayText = (payType: string) => ways[payType] && `${ways[payType]}充值`
