import { computed, reactive, ref, shallowRef, type Ref } from 'vue'
import { latest } from '@/foundation/async/latest'
import { isAnswered } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { getStorage, removeStorage, setStorage, type Stored } from '@/phone/storage'
import { onLoad, openPage } from '@/runtime/pages'
import { queryGroupAddress, queryPersonAddress, type DropOffPoint } from '../shared/organizeGroup'

/** A drop-off point that the picker may replace through storage; `ask` lists the points, of which the first is taken. */
function useStoredPoint(key: 'warseAddresstt' | 'warseAddressgr', ask: typeof queryPersonAddress) {
  const point = shallowRef<DropOffPoint>()
  const state = ref<'loading' | 'lost' | 'refused' | 'done'>('loading')
  const newest = latest()

  function take(next?: DropOffPoint) {
    point.value = next
    if (next) setStorage(key, next)
    else removeStorage(key)
  }

  async function load() {
    state.value = 'loading'
    const reply = await newest(ask())
    if (!reply) return
    const rows = rowsOf(reply)
    state.value = rows ? 'done' : isAnswered(reply) ? 'refused' : 'lost'
    if (rows) take(rows[0])
  }

  return reactive({ point, state, take, load, reread: () => (point.value = getStorage(key) || point.value) })
}

/** The chosen group and the drop-off point for the form's mode: 0 to a group, 1 personal. */
export function useDropOff(mode: Ref<number>) {
  const group = shallowRef<Stored['selectgroup']>()
  const ofGroup = useStoredPoint('warseAddresstt', () => queryGroupAddress(group.value?.id))
  const personal = useStoredPoint('warseAddressgr', queryPersonAddress)
  const place = computed(() => (mode.value ? personal : ofGroup))
  onLoad(personal.load)

  /** Takes over what the group list and the picker have left in storage. */
  function takeChoices() {
    personal.reread()
    const chosen = getStorage('selectgroup')
    if (!chosen) return
    if (group.value && chosen.id === group.value.id && chosen.name === group.value.name)
      return ofGroup.reread()
    group.value = chosen
    // The earlier group's point must not go out with this one.
    ofGroup.take(undefined)
    return ofGroup.load()
  }

  function changePoint() {
    // The picker lists the points of the stored group, and un-ticking removes that while the form still shows it.
    if (!mode.value && group.value) setStorage('selectgroup', group.value)
    return openPage('/pagesmy/pages/other/warehouse', {
      type: 'donate',
      upperActive: mode.value,
      usergHouseIndex: place.value.point?.id,
    })
  }

  return { group, place, takeChoices, changePoint }
}
