import { getStorage } from '@/phone/storage'
import { openPage, topPage } from '@/runtime/pages'
import { forThisUser } from './forThisUser'
import { get, getData, inPassing } from '../request'
import { store, type StoreState } from '../store'

const loginPage = 'pages/index/login'

/** 1 when logged in, otherwise 2. "chao" first marks the session as expired; "saoma" opens the login page. */
export function loginn(kind?: 'first' | 'chao', then?: 'saoma'): 1 | 2 {
  if (kind === 'chao') store.setValue('loginStatus', false)
  if (then === 'saoma' && topPage()?.route !== loginPage) void openPage(`/${loginPage}`)
  return store.loginStatus && getStorage('token') ? 1 : 2
}

export const isLoggedIn = () => loginn() === 1

/**
 * The number of rows in the basket. A success also proves the saved token valid, so it restores the logged-in state.
 */
export async function basketCount(): Promise<number | undefined> {
  const token = getStorage('token')
  const reply = await inPassing(() => getData<number>('/client/bookBasket/queryBasketCount', {}, 'wutip'))
  if (reply.resultDes !== '操作成功') return
  const user = getStorage('userMessage')
  // The user may have logged out while the answer was on its way.
  if (!store.loginStatus && user && token && token === getStorage('token')) {
    store.setValue('userInfo', user)
    store.setValue('loginStatus', true)
  }
  return reply.data ?? undefined
}

/** Brings the user's share totals up to date in the store; false when they could not be read. */
export async function getShareData() {
  const reply = await forThisUser(get<StoreState['share']['total']>('/client/bookShare/total'))
  if (reply?.resultDes === '操作成功' && reply.data) store.SET_SHARE_Total(reply.data)
  return reply?.resultDes === '操作成功'
}

/** Whether the user follows the service's WeChat account. */
export const guanzhu = async () => (await getData<boolean>('/client/wechatofficial/isFollow')).data
