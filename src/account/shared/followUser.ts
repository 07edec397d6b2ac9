/** Another reader, and how the signed-in one stands to them. */
export interface FollowUser {
  userId: string
  userImage?: string
  nickName?: string
  /** Some lists call the name so. */
  nickname?: string
  /** 0 not at all, 1 follows them, 2 is followed by them, 3 both */
  followStatus?: number | string
}
