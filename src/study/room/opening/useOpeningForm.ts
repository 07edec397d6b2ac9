import { computed, ref, watch } from 'vue'
import { useUnsaved } from '@/foundation/navigation/useUnsaved'
import { postJson, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { setStorage } from '@/phone/storage'
import type { StudyAddress } from '../contact/addressRegion'
import { ownerName, storedUser } from '../owner'

/** What opening a study needs: a contact phone and a pick-up address. */
export function useOpeningForm() {
  const user = ref(storedUser())
  watch(
    () => store.loginStatus,
    () => (user.value = storedUser()),
  )

  const userName = computed(() => ownerName(user.value))
  const phone = computed(() => user.value.phone || user.value.mobile || '')
  const place = ref<StudyAddress>()
  useUnsaved(() => [place.value])
  const address = computed(() => [place.value?.regionLabel, place.value?.addressDetail].join(''))
  const canSubmit = computed(() => !!phone.value && !!place.value)

  /** Binds the number to the user's account, not only to the study. */
  async function bindPhone(mobile: string, code: string) {
    if (!success(await postJson('/client/userHome/updatePhone', { mobile, code }))) return false
    const stored = storedUser()
    // An old `phone` would win over the new `mobile` when the form is built again.
    user.value = { ...stored, mobile, ...(stored.phone && { phone: mobile }) }
    setStorage('userMessage', user.value)
    store.setValue('userMessage', { ...store.userMessage, mobile })
    store.setValue('userInfo', { ...store.userInfo, mobile })
    return true
  }

  function takeAddress(chosen: StudyAddress) {
    place.value = chosen
    return true
  }

  function openPayload() {
    const { regionLabel: _label, ...where } = place.value!
    return {
      bookstoreName: `${userName.value}的个人书房`,
      avatarImageId: user.value.userImage || '',
      backgroundImageId: '',
      introduction: '',
      contactMobile: phone.value,
      ...where,
    }
  }

  return { user, userName, phone, place, address, canSubmit, bindPhone, takeAddress, openPayload }
}

export type OpenPayload = ReturnType<ReturnType<typeof useOpeningForm>['openPayload']>
