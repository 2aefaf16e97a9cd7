const sourceColours: Record<string, string> = {
  购买: '#7B68EE',
  手动发放: '#32CD32',
  取消订单退回: '#87CEFA',
  退单退回: '#1E90FF',
  历史导入: '#AFEEEE',
  促销赠送: '#B62D29',
  货返: 'blue',
  本品兑换: '#FFE4E1',
  赠品兑换: '#FA8072',
  升级礼包: '#F08080',
  积分兑换: '#B62D29',
  活动赠送: '#5B8CEC',
}

/** `getType` tells how the coupon was obtained, such as '购买'. */
export const couponSourceColour = (getType: string) => sourceColours[getType] ?? '#FFFFFF'
