export {}

declare module '@/phone/storage' {
  interface Stored {
    /** The background picture of a study that has none of its own. */
    personalStudyBackground: string
  }
}
