export {}

declare module '@/phone/storage' {
  interface Stored {
    /** 2: the user came through a shared activity, which the next two name. */
    newUserSource: number
    newUserActivityId: string
    newUserPage: string
  }
}
