export {}

declare module '@/phone/storage' {
  interface Stored {
    /** The sharing agreement has been accepted on this phone. */
    agreementDialogChecked: true
    /** The rules of sharing have opened by themselves once. */
    selfhelprule: 1
    sharePhotoTip: true
    /** Whether the resale notice is to be shown again. */
    resell: boolean

    // For the confirmation of a share by photo: count, photo, resale switch, and 0 brought or 1 by courier.
    num: number
    nphotopai: string[]
    resellSwitch: boolean
    shareDeliveryType: number
    /** The answer to a courier share, while its confirmation is open. */
    shareIdcun: { shareId?: string; tradeNo?: string }
  }
}
