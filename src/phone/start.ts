import { startAppLife } from './appLife'
import { isNative } from './platform'
import { prepareSystem } from './system'

/** What has to stand before the first page opens. */
export async function startPhone() {
  startAppLife()
  if (!isNative) void import('./desk').then(({ startDesk }) => startDesk())
  await prepareSystem()
}
