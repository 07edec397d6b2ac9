import { expect, test } from 'vitest'
import { campaignTarget } from './campaignLink'

test.each([
  ['20220619', { page: '/pageshome/pages/activity6?id=A%261' }],
  ['reading_benefit?from=1', { page: '/pageshome/pages/activity?url=reading_benefit' }],
  ['1xxxx@/pages/bookCity/index', { tab: 1 }],
  ['1xxxx@/pagesmy/knowledge/index?a=1', { tab: 2 }],
  ['1xxxx@/pageshome/pages/findBooks', { page: '/pageshome/pages/findBooks' }],
  ['2xxxx@https://example.com/?a=1', { web: 'https://example.com/?a=1' }],
  ['3xxxx@/pages/bookCity/index', undefined],
  ['/pageshome/pages/findBooks', undefined],
  [undefined, undefined],
])('a campaign with the url %s leads to %j', (url, target) => {
  expect(campaignTarget(url, 'A&1')).toEqual(target)
})
