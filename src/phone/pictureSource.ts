import { showActionSheet } from '@/runtime/overlays'

export type Source = 'camera' | 'album'

/** Lets the user say where a picture comes from. */
export async function askSource(): Promise<Source | undefined> {
  return (['camera', 'album'] as const)[await showActionSheet(['拍一张', '从相册里选择'])]
}
