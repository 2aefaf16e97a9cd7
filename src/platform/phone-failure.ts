const texts = {
  cancelled: '用户取消',
  refused: '授权失败',
  blocked: '授权失败',
  switchedOff: '请检查手机定位（GPS）是否开启',
  missing: '文件不存在',
  cutOff: '网络连接中断，请重试！',
  unsupported: '此功能不支持',
  notInstalled: '客户端未安装',
  failed: '未知错误，请联系开发人员',
}

/** An error of a phone's service, such as the camera. `message` is a text for the user. */
export class PhoneFailure extends Error {
  constructor(
    readonly reason: keyof typeof texts,
    message = texts[reason],
  ) {
    super(message)
  }
}

/** Patterns for the English messages of plugins, and the reasons that these messages stand for. */
const reasons = [
  [/cancell?ed/i, 'cancelled'],
  [/denied/i, 'refused'],
  [/not installed/i, 'notInstalled'],
] as const

export function toPhoneFailure(error: unknown) {
  if (error instanceof PhoneFailure) return error
  const { message } = error as Error
  const [, reason] = reasons.find(([words]) => words.test(message)) ?? []
  if (!reason) console.error(error)
  return new PhoneFailure(reason ?? 'failed')
}
