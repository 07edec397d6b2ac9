import { fetchWithin } from '@/phone/network'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { networkFailure } from '@/runtime/networkFailure'
import { hideLoading, showToast } from '@/runtime/overlays'
import { openPage, topPage } from '@/runtime/pages'
import { queryText, type QueryInput } from '@/runtime/routeTable'
import { showContentSafetyFeedback, snapshotContentTexts } from './contentSafety'
import { settings } from '../settings'
import { store } from '../store'
import { handleStudyResponse, isStudyPath } from './studyLogin'

/** The response envelope of every request. */
export interface Reply<T = unknown> {
  resultCode: string
  resultDes?: string
  /** Null or missing at any time, also on a success. */
  data?: T | null
}

/** A page of rows; read them with `rowsOf`. `nextPage` is 0 or missing on the last page. */
export interface Rows<T> {
  list?: T[] | null
  total?: number | null
  nextPage?: number | null
  hasNextPage?: boolean | null
}

export type Fields = object

/**
 * - "wutip": no error toast; the caller gets every reply.
 * - "organizeNo": don't add the current organisation to the request.
 * - "background": for personal-study paths: no toast and no redirect to the login.
 * - true: the caller also gets failed replies, after their toast.
 */
export type Flag = 'wutip' | 'organizeNo' | 'background' | true

/** False covers both a refusal and no response, so `reply` may still be read after it. */
export const success = <R extends Reply>(
  reply: R | null | undefined,
): reply is R & { resultCode: '000000' } => reply?.resultCode === '000000'

/** Parses a response body. A numeric `resultCode` gets its six digits back, so callers compare strings only. */
export function parseReply<T = unknown>(body: string): Reply<T> {
  const reply = JSON.parse(body) as Reply<T>
  const code: unknown = reply?.resultCode
  if (typeof code === 'number') reply.resultCode = code < 0 ? String(code) : String(code).padStart(6, '0')
  if (reply?.resultDes === null) delete reply.resultDes
  return reply
}

type Kind = 'post' | 'postJson' | 'get' | 'getData' | 'getliu' | 'getBase64'

interface Rule {
  body?: 'form' | 'json'
  bytes?: boolean
  /** Adds region and organisation. */
  context?: boolean
  /** A content-moderation rejection opens the dialog that highlights the offending text. */
  checksTexts?: boolean
  /** Paths on which failures are not toasted because their callers report them. */
  quiet?: string[]
  /** Paths whose replies are always returned to the caller, without a toast. */
  answered?: string[]
  /** Paths that never carry the organisation. */
  withoutOrganize?: string[]
}

const timeout = 60_000
const loginPage = 'pages/index/login'
const regionPicker = 'pageshome/pages/cityPosition'

const rules: Record<Kind, Rule> = {
  post: {
    body: 'form',
    context: true,
    checksTexts: true,
    quiet: [
      '/client/orderLoan/renewFeeCalculate',
      '/client/applet/bookItem/changeBookSecondHandFinenessByItem',
    ],
  },
  postJson: {
    body: 'json',
    context: true,
    checksTexts: true,
    quiet: [
      '/client/orderLoan/addNotDistribution',
      '/client/userOrganize/add',
      '/client/orderLoan/add',
      '/client/applet/bookItem/cancelLatticeDistribution',
    ],
    withoutOrganize: ['/client/userOrganize/applyJoin'],
  },
  get: { context: true },
  getData: {
    context: true,
    answered: [
      '/client/activityPlan/activityJoinStatus',
      '/client/bookCategoryQuery/recommend',
      '/client/coupon/useGoodCoupon',
      '/client/card/bindingCard',
      '/client/WechatApplet/getShareQRCodeDate',
      '/client/applet/bookWarehouse/queryAllManagerBookWarehouse',
      '/client/applet/user/queryManagerAccountByLoginUser',
      '/client//userOrganize/queryUserManagerOrganizeNeedExecNum',
    ],
    withoutOrganize: [
      '/client/bookWarehouse/queryAllBookWarehouse',
      '/client/bookItem/queryItemByWarehouse',
      '/client/bookItem/queryItemByFineness',
      '/client/bookWarehouse/detail',
      '/client/bookWarehouse/queryWithOutPage',
      '/client/bookWarehouse/queryInsideWarehouse',
      '/client/bookWarehouse/queryJoinInsideWarehouse',
      '/client/bookWarehouse/queryDistanceWithOutPage',
      '/client/bookItem/query',
      '/client/applet/bookWarehouse/queryAllManagerBookWarehouse',
      '/client/homeWaterfall/query',
    ],
  },
  getliu: { context: true, bytes: true },
  getBase64: { bytes: true },
}

/** POSTs a form. Resolves with the reply on success (with a flag, also on failure), otherwise with undefined. */
export const post = <T = unknown>(path: string, fields: Fields = {}, flag?: Flag) =>
  request<T>('post', path, fields, flag)

/** POSTs JSON. Resolves with every reply; a failure has already been toasted. */
export const postJson = <T = unknown>(path: string, fields: Fields = {}, flag?: Flag) =>
  request<T>('postJson', path, fields, flag)

/** GET with the query already in the path. Resolves with every reply; only network errors are toasted. */
export const get = <T = unknown>(path: string, flag?: Flag) => request<T>('get', path, {}, flag)

/** GET with query parameters. Resolves with the reply on success; with `always` or "wutip", with every reply. */
export const getData = <T = unknown>(path: string, fields: Fields = {}, flag?: Flag, always = false) =>
  request<T>('getData', path, fields, flag, always)

/** GETs binary data, such as a mini-program QR code, with region and organisation added. */
export const getliu = (path: string, fields: Fields = {}, flag?: Flag) =>
  requestBytes('getliu', path, fields, flag)

/** GETs binary data without region and organisation. */
export const getBase64 = (path: string, fields: Fields = {}) => requestBytes('getBase64', path, fields)

/** POSTs an error report to an external URL, without the user's credentials. */
export async function postError(address: string, body: object) {
  try {
    return await fetch(address, { method: 'POST', body: JSON.stringify(body), headers: json })
  } catch {
    return undefined
  }
}

const json = { 'Content-Type': 'application/json;charset=utf-8' }
const form = { 'Content-Type': 'application/x-www-form-urlencoded' }

/**
 * The first "not logged in" reply after launch is swallowed without a toast (`noticed`), and the first one to a POST
 * opens the login page. A background GET doesn't use up the redirect, and each new login has its own (`refusedToken`).
 */
let noticed = false
let refusedToken: string | undefined
let occasion: 'start' | 'retry' | undefined

function during<T>(own: typeof occasion, work: () => T): T {
  occasion = own
  try {
    return work()
  } finally {
    occasion = undefined
  }
}

/**
 * Rises with each POST that is refused by opening the login page or the region picker. Its caller gets no reply, as
 * after a lost answer.
 */
export let detours = 0

/**
 * Marks the requests started in `work` as startup requests: they never open the login page or toast a network error.
 */
export const atStart = <T>(work: () => T) => during('start', work)

/** Marks the requests started in `work` as asked for by a tap: without a login even a GET opens the login page. */
export const onRetry = <T>(work: () => T) => during('retry', work)

/** A GET on which a tap waits: a change, or what a scan looks up. Without a login it opens the login page, as a POST does. */
export const getByTap = <T = unknown>(path: string, fields: Fields = {}, always = false) =>
  onRetry(() => getData<T>(path, fields, undefined, always))

const currentToken = () => getStorage('token') ?? ''
export const authorization = () => ({ Authorization: `Bearer ${currentToken()}` })

/** The fields as they are sent: the caller's own and those of the region and the organisation. */
function withContext(kind: Kind, path: string, given: Fields, flag?: Flag): Fields {
  const rule = rules[kind]
  if (!rule.context || Array.isArray(given)) return given
  const fields: Record<string, unknown> = { ...given }
  const region = getStorage('cityName')
  if (kind === 'getData' && fields.regionId === 'wu') fields.regionId = ''
  else if (region) {
    const ownRegion = isStudyPath(path) && kind !== 'getliu' && 'regionId' in fields
    if (!ownRegion) fields.regionId = region.id
  }
  const organizeId = getStorage('organizeId')
  if (organizeId && flag !== 'organizeNo' && !rule.withoutOrganize?.includes(path))
    fields.organizeId = organizeId
  if (kind === 'post' && fields.isHiddenRegionId) {
    delete fields.isHiddenRegionId
    delete fields.regionId
  }
  return fields
}

export const encodeFields = (fields: Fields) => queryText(fields as QueryInput)

function send(kind: Kind, path: string, fields: Fields) {
  const { body } = rules[kind]
  const address = settings.api + path
  if (body === 'json') {
    const headers = { ...json, ...authorization() }
    return fetchWithin(timeout, address, { method: 'POST', headers, body: JSON.stringify(fields) })
  }
  const text = encodeFields(fields)
  if (body === 'form') {
    const headers = { ...form, ...authorization() }
    return fetchWithin(timeout, address, { method: 'POST', headers, body: text })
  }
  const query = text && (path.includes('?') ? `&${text}` : `?${text}`)
  return fetchWithin(timeout, address + query, { headers: authorization() })
}

async function request<T>(kind: Kind, asked: string, given: Fields, flag?: Flag, always = false) {
  const atStartOfApp = occasion === 'start'
  const isRetry = occasion === 'retry'
  const token = currentToken()
  const snapshot = rules[kind].checksTexts ? snapshotContentTexts(given, asked) : undefined
  const path = asked.replaceAll('#', '%23')
  let status = 0
  let reply: Reply<T> | undefined
  try {
    const response = await send(kind, path, withContext(kind, path, given, flag))
    status = response.status
    // A few endpoints return no envelope, or an empty body; that is not a failure.
    const text = await response.text()
    reply = (text && parseReply<T>(text)) as Reply<T>
  } catch {
    reply = undefined
  }

  if (snapshot && reply?.resultCode === '002004') {
    const rejected = reply
    // Deferred, so that the caller's own toasts and overlays don't cover the dialog.
    setTimeout(() => showContentSafetyFeedback(rejected, snapshot))
    return kind === 'postJson' || flag ? reply : undefined
  }

  if (kind !== 'get' && isStudyPath(path)) {
    const heard =
      reply || ({ resultCode: 'NETWORK_ERROR', resultDes: networkFailure, data: undefined } as Reply<T>)
    handleStudyResponse(path, heard, status, flag)
    return heard
  }

  if (reply === undefined || reply === null || !(status === 200 || (status === 303 && kind === 'post'))) {
    hideLoading()
    if (flag !== 'wutip' && flag !== 'background' && !atStartOfApp)
      showToast(networkFailure, { duration: 2000 })
    return undefined
  }

  const isSent = !!rules[kind].body
  const needsLogin = token === currentToken() && (isRetry || (isSent && refusedToken !== token))
  if (reply.resultDes === '未登录' && !atStartOfApp && (needsLogin || !(isSent || noticed))) {
    noticed = true
    hideLoading()
    if (kind === 'get') removeStorage('danshua')
    if (needsLogin) {
      if (isSent) detours++
      refusedToken = token
      // Who leaves the login page without a login is a visitor from now on, and must look like one.
      store.setValue('loginStatus', false)
      void openLogin()
    }
    return kind === 'getData' && (flag === 'wutip' || always) ? reply : undefined
  }
  return react(kind, path, reply, flag, always)
}

function react<T>(kind: Kind, path: string, reply: Reply<T>, flag?: Flag, always = false) {
  const { resultCode: code, resultDes: text } = reply
  const { quiet, answered } = rules[kind]

  if (code === '101010') {
    if (rules[kind].body) detours++
    if (path === '/client/orderReward/add') setStorage('keepShowReward', '1')
    void openRegionPicker()
    return kind === 'get' || always ? reply : undefined
  }
  if (kind === 'get' || code === '000000' || answered?.includes(path)) return reply
  if (flag === 'wutip' && kind !== 'postJson') return reply

  const silent =
    quiet?.includes(path) ||
    (kind === 'getData' && (code === '001001' || code === '111001')) ||
    (path === '/client/login' && code === '101005')
  if (!silent && text) showToast(text, { duration: 2000 })
  return kind === 'postJson' || (kind === 'post' && flag) || always ? reply : undefined
}

async function requestBytes(kind: 'getliu' | 'getBase64', path: string, fields: Fields, flag?: Flag) {
  try {
    const response = await send(kind, path, withContext(kind, path, fields, flag))
    if (response.ok) return await response.arrayBuffer()
  } catch {
    // A network error is handled like an error status.
  }
  hideLoading()
  return undefined
}

async function openLogin() {
  if (topPage()?.route !== loginPage) await openPage(`/${loginPage}`)
}

/** Parallel requests can all report a missing region; open the picker only once. */
async function openRegionPicker() {
  if (topPage()?.route !== regionPicker) await openPage(`/${regionPicker}`, { from: 'findbooks' })
}
