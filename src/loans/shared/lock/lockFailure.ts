interface Failure {
  text: string
  duration?: number
  /** The door may have opened anyway, so no `openLockStatus` is written. */
  unsure?: boolean
}

/** The ways an exchange can fail, with their toasts. */
const failures = {
  notFound: { text: '未找到设备，请检查设备是否开启', duration: 2000 },
  search: { text: '搜索设备失败' },
  connect: { text: '连接设备失败' },
  services: { text: '获取服务失败' },
  noService: { text: '未找到目标服务' },
  characteristics: { text: '获取特征值失败' },
  noWrites: { text: '设备不支持写入' },
  unsupported: { text: '设备不支持' },
  notifications: { text: '启用通知失败' },
  refused: { text: '开锁失败' },
  noReply: { text: '设备无响应，请重试', duration: 2000, unsure: true },
  reconnect: { text: '连接断开，请重试', unsure: true },
  write: { text: '发送失败', unsure: true },
} satisfies Record<string, Failure>

export class LockFailure extends Error {
  readonly failure: Failure

  constructor(kind: keyof typeof failures) {
    super(failures[kind].text)
    this.failure = failures[kind]
  }
}

/** A rejection handler: `radio.connect(…).catch(failAs('connect'))`. */
export const failAs = (kind: keyof typeof failures) => (): never => {
  throw new LockFailure(kind)
}
