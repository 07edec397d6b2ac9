import { openPage } from '@/runtime/pages'

export const documentTitles = { service: '个人书房服务协议', trade: '闲置物品交易规则' }

export type DocumentType = keyof typeof documentTitles

export interface StudyDocument {
  notice: string
  sections: { title: string; paragraphs: string[]; important?: true }[]
}

export const openDocument = (type: DocumentType) => openPage('/pagesstudy/pages/rules', { type })
