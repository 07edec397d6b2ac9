import { ref } from 'vue'
import { get, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { useAction } from '@/foundation/async/useAction'
import type { UserHome } from '@/foundation/records/user'
import { removeStorage, setStorage } from '@/phone/storage'
import { openPage } from '@/runtime/pages'
import type { PublishKind } from './publishKinds'

const shareForm = '/pagesshare/pages/shareAd'
const profile = () => get<UserHome | null>('/client/userHome/query')

/** The ways from the home tab to writing, sharing and reselling. */
export function usePublish() {
  const optionsPicker = ref(false)
  const publishModeShow = ref(false)

  const pickerClick = useAction(async ({ page }: PublishKind) => {
    optionsPicker.value = false
    if (page) return openPage(page)
    if (!store.loginStatus) return openPage(shareForm, { fromtype: '' })
    const reply = await profile()
    if (!reply) return
    // The login has lapsed.
    if (!reply.data) return openPage('/pages/index/login')
    // Who has shared nothing yet comes to the share orders, which say how it begins.
    if (Number(reply.data.shareNo) === 0) setStorage('hehe', '3')
    return openPage('/pagesshare/pages/index')
  })

  async function refreshProfile() {
    const reply = await profile()
    if (success(reply) && reply.data) {
      const user = reply.data as UserHome
      store.setValue('userMessage', { ...user, nickName: user.userName })
    }
  }

  function openWarehousePublish(resale = false) {
    if (store.loginStatus) void refreshProfile()
    removeStorage('prePage')
    removeStorage('warseAddress')
    void openPage(shareForm, { fromtype: resale ? 'resaleBooks' : '' })
  }

  function openResellPublish() {
    optionsPicker.value = false
    publishModeShow.value = true
  }

  function selectPublishMode(mode: 'warehouse' | 'personal') {
    publishModeShow.value = false
    if (mode === 'warehouse') openWarehousePublish(true)
    else void openPage('/pagesstudy/pages/home')
  }

  return {
    optionsPicker,
    publishModeShow,
    pickerClick,
    openWarehousePublish,
    openResellPublish,
    selectPublishMode,
  }
}

export type Publish = ReturnType<typeof usePublish>
