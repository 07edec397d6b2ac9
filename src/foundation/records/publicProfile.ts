import type { Sparse } from './sparse'
import { getData } from '../request'

type Count = number | string

type StudyField =
  | `${'personalStudy' | 'study' | 'room' | 'bookroom'}${'Name' | 'Introduction'}`
  | `${'personalStudy' | 'study' | 'room'}Background`

/** What everybody may see of a reader. The study fields count only while no study record is known. */
export type PublicProfile = Sparse<
  {
    userId: string
    userName: string
    userImage: string
    /** The badge of the referral grade. */
    messengerImage: string
    introduction: string
    backgroundImage: string
    shareNo: Count
    loanNo: Count
    donationNo: Count
    bookNoteCount: Count
    bookReviewCount: Count
    bookListCount: Count
    bookCreateCount: Count
    follow: Count
    fans: Count
  } & Record<StudyField, string> &
    Record<`${'personalStudy' | 'study' | 'business' | 'room'}Status`, Count>
>

export const sumOf = (...counts: (Count | null | undefined)[]) =>
  counts.reduce<number>((sum, count) => sum + (Number(count) || 0), 0)

export const knowledgeCount = (reader: PublicProfile) =>
  sumOf(reader.bookNoteCount, reader.bookReviewCount, reader.bookListCount, reader.bookCreateCount)

/** Resolves with every reply and shows none: "001001" is a guest, and a success without data a deleted account. */
export const queryOther = (userId: string) =>
  getData<PublicProfile>('/client/userHome/queryOther', { userId }, 'wutip')
