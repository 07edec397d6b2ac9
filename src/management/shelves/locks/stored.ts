export {}

declare module '@/phone/storage' {
  interface Stored {
    /** For the installation drawing: the JSON text of a list of `smartLockId` with `serialNumber`. */
    smartKeys: string
    /** When the running lock action began, in milliseconds. */
    openLockLimit: number
  }
}
