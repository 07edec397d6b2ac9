import { showToast } from '@/runtime/overlays'
import type { PageAddress } from '@/runtime/pages'
import { levels, type Person } from '../people/person'

/** An area of an organisation's management, as its home and its hub offer it. */
export interface Entry {
  label: string
  icon: string
  page: PageAddress
  /** The lowest rank that may open it. */
  level?: 1 | 2
}

export interface HomeEntry extends Entry {
  /** The page takes the organisation from the store. */
  asSharer?: boolean
  /** The page takes nothing but the id, under this name. */
  idAs?: string
}

export const entries = {
  share: { label: '共享', icon: 'i-tabler-books text-brand', page: '/pagesshare/pages/index' },
  balance: {
    label: '余额',
    icon: 'i-tabler-wallet text-price-bright',
    page: '/pagesmy/pages/balance/balanceIndex',
    level: levels.superAdmin,
  },
  members: {
    label: '成员',
    icon: 'i-tabler-users text-teal-bright',
    page: '/pagesmy/pages/other/organizationMember',
    level: levels.admin,
  },
  admins: {
    label: '管理员',
    icon: 'i-tabler-user-shield text-gold',
    page: '/pagesmy/pages/other/organizationAdmin',
    level: levels.superAdmin,
  },
  borrowing: {
    label: '借阅统计',
    icon: 'i-tabler-chart-bar text-success-bright',
    page: '/pagesmy/pages/other/organizationBorrowing',
  },
  feedback: {
    label: '问题反馈',
    icon: 'i-tabler-message-dots text-teal-bright',
    page: '/pagesmy/pages/other/problemFeedback',
  },
  help: {
    label: '帮助指引',
    icon: 'i-tabler-help-circle text-success-bright',
    page: '/pagesmy/pages/setUp/setUp',
  },
  settings: {
    label: '设置',
    icon: 'i-tabler-settings text-soft',
    page: '/pagesmy/pages/other/organizationSet',
  },
} satisfies Record<string, Entry>

export const homeEntries: HomeEntry[] = [
  { ...entries.share, asSharer: true },
  { ...entries.balance, asSharer: true },
  { ...entries.members, idAs: 'chuanid' },
  { ...entries.admins, page: '/pagesSetting/pages/organizationAdmin', idAs: 'organizeId' },
  entries.borrowing,
  entries.feedback,
  entries.help,
  {
    label: '申请审核',
    icon: 'i-tabler-user-check text-price-bright',
    page: '/pagesSetting/pages/organizationAudit',
  },
  { label: '组织主页', icon: 'i-tabler-home-edit text-brand', page: '/pagesSetting/pages/organizationHome' },
  entries.settings,
]

/** Says so when the user's rank is too low. */
export function mayOpen({ level }: Entry, userLevel: Person['userLevel']) {
  if (!level || (Number(userLevel) || levels.member) <= level) return true
  showToast(level === levels.superAdmin ? '仅超级管理员可用' : '仅超级管理员、管理员可用')
  return false
}
