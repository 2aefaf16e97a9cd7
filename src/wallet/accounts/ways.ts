/** How money was paid in, by the server's codes. */
export const topUpWays: Partial<Record<string, string>> = {
  SCAN_CODE: '扫码充值',
  CASH: '现金充值',
  POS: 'POS充值',
  TRANSFER_ACCOUNTS: '转账充值',
  WE_CHAT: '微信充值',
  ALIPAY: '支付宝充值',
  T_WE_CHAT: '微信(通联)充值',
  T_ALIPAY: '支付宝(通联)充值',
  T_QUICK: '快捷支付(通联)充值',
  T_GATEWAY: '网关支付(通联)充值',
}
