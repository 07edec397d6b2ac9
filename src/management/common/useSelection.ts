export { useSelection, type Selection } from '@/foundation/async/useSelection'
