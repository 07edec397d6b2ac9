/** The wording of a list's last line in the records of points and beans. */
export const pullUpText = ({ ended, busy }: { ended: boolean; busy: boolean }) =>
  busy ? '加载中...' : ended ? '- 没有更多记录了 -' : '上拉加载更多'
