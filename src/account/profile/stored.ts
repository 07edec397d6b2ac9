export {}

declare module '@/phone/storage' {
  interface Stored {
    /** The name of the user's own study, left by its home page. */
    personalStudyName: string
  }
}
