import { getData, postJson, success } from '../request'

const displaySwitches = [
  'showSharedContent',
  'showDonations',
  'showBorrowings',
  'showNotes',
  'showBookLists',
  'showBookReviews',
] as const

export type DisplaySwitch = (typeof displaySwitches)[number]

/** What a user's public profile shows. A switch is "1" when shown and "2" when hidden. */
export type UserIndexSetting = Record<DisplaySwitch, '1' | '2'> & {
  introduction: string
  /** An image id; empty for none. */
  backgroundImage: string
}

type Sent = Partial<Record<keyof UserIndexSetting, string | number | null>>

/** The eight fields, complete: a switch that is anything but 1 is off. */
export function userIndexSettingOf(sent?: Sent | null): UserIndexSetting {
  const switches = displaySwitches.map((name) => [name, Number(sent?.[name]) === 1 ? '1' : '2'])
  return {
    introduction: String(sent?.introduction ?? ''),
    backgroundImage: String(sent?.backgroundImage ?? ''),
    ...(Object.fromEntries(switches) as Record<DisplaySwitch, '1' | '2'>),
  }
}

/** A user's settings; undefined when they could not be read, and then they must not be written either. */
export async function queryUserIndexSetting(userId: string | undefined) {
  const reply = await getData<Sent>('/client/userIndexSetting/detail', { id: userId })
  return success(reply) ? userIndexSettingOf(reply.data) : undefined
}

/** Replaces the signed-in user's whole record. A failure has already been toasted. */
export const updateUserIndexSetting = (setting: UserIndexSetting) =>
  postJson('/client/userIndexSetting/update', userIndexSettingOf(setting))
