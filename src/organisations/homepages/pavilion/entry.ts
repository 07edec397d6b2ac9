import type { Query } from '@/runtime/pages'

/** The pavilion code and the owner id in the scene of a pavilion's code; its comma may still be encoded. */
function readScene(scene = '') {
  const separator = ['%2C', ',', '%'].find((mark) => scene.includes(mark))
  return separator ? scene.split(separator) : []
}

/** What the query asks of a pavilion's home. */
export function readEntry({ scene, from, id, warehouseCode, inviterShareBookNo, applyJoin }: Partial<Query>) {
  const [sceneCode, sceneOwner] = readScene(scene)
  return {
    warehouseCode: warehouseCode || sceneCode || '',
    ownerId: id || sceneOwner || '',
    /** Opened by a code or a shared link. */
    outside: !!scene || from === 'share',
    inviter: (from === 'share' && inviterShareBookNo) || '',
    applyJoin: applyJoin === '1',
  }
}
