import { ref } from 'vue'
import { success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { useAction } from '@/foundation/async/useAction'
import { queryUserHome, type UserHome } from '@/foundation/records/user'
import { removeStorage, setStorage } from '@/phone/storage'
import { openPage, topPage, usePage } from '@/runtime/pages'
import type { PublishKind } from './publishKinds'

const shareForm = '/pagesshare/pages/shareAd'

/** Actions of the home tab's publish menu: writing, sharing and reselling. */
export function usePublish() {
  const shell = usePage()
  const optionsPicker = ref(false)
  const publishModeShow = ref(false)

  const pickerClick = useAction(async ({ page }: PublishKind) => {
    optionsPicker.value = false
    if (page) return openPage(page)
    if (!store.loginStatus) return openPage(shareForm, { fromtype: '' })
    const reply = await queryUserHome()
    if (!success(reply) || topPage() !== shell) return
    // The login has lapsed.
    if (!reply.data) return openPage('/pages/index/login')
    // Users with no shared books land on the share orders tab, which explains how to start.
    if (Number(reply.data.shareNo) === 0) setStorage('hehe', '3')
    return openPage('/pagesshare/pages/index')
  })

  async function refreshProfile() {
    const reply = await queryUserHome()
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
