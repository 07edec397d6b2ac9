import { onScopeDispose, ref, watch } from 'vue'
import { removeLocalFile } from '@/phone/localFiles'

/** The path of a drawn picture or a fetched code. The file is removed when it is replaced or its component goes. */
export function useLocalFile() {
  const path = ref('')
  watch(path, (_, previous) => removeLocalFile(previous), { flush: 'sync' })
  onScopeDispose(() => removeLocalFile(path.value))
  return path
}
