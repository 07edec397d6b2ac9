import { readdirSync, readFileSync } from 'node:fs'
import { posix } from 'node:path'
import { expect, test } from 'vitest'
import { isRoute } from '@/runtime/routeTable'
import { believedKeys, opensFromContent, opensFromLink } from './outsidePages'

const sources = new Map(
  readdirSync('src', { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => /\.(ts|vue)$/.test(file) && !/\.test\.ts$|^runtime\/|^shell\/dev\//.test(file))
    .map((file) => [file, readFileSync(`src/${file}`, 'utf8')]),
)
const found = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map(([, part]) => part!)

function fileOf(name: string, importer: string) {
  const path = name.startsWith('@/') ? name.slice(2) : posix.join(posix.dirname(importer), name)
  return [path, `${path}.ts`, `${path}/index.ts`].find((file) => sources.has(file))
}

/** The files of a page: its own and all that they import. */
function filesOf(page: string) {
  const files = new Set([page])
  for (const file of files)
    for (const name of found(sources.get(file)!, /^import (?!type)[^;]*? from '([@.][^']+)'/gm)) {
      const imported = fileOf(name, file)
      if (imported) files.add(imported)
    }
  return [...files]
}

const pages = [...sources]
  .filter(([file]) => file.endsWith('/routes.ts'))
  .flatMap(([file, text]) =>
    [...text.matchAll(/'([\w/]+)':\s*\(\)\s*=>\s*import\('([^']+)'\)/g)].map(
      ([, route, name]) => [route!, filesOf(fileOf(name!, file)!)] as const,
    ),
  )

const queryType = String.raw`: (?:Partial<)?(?:Login|Shell|List)?Query\b`
/** The keys that a file takes from its page's query: `{ id, from: origin } = query`, `query.id`. */
function keysIn(file: string) {
  const text = sources.get(file)!
  if (!new RegExp(`usePage\\(|onLoad|${queryType}`).test(text)) return []
  const lists = [
    ...found(text, /\{([^{}]*)\}(?:: \w+)? = (?:usePage\(\)\.|page\.)?query\b/g),
    ...found(text, new RegExp(`\\{([^{}]*)\\}${queryType}`, 'g')),
    ...found(text, /onLoad(?:<[^>]*>)?\((?:async )?\(\{([^}]*)\}/g),
  ]
  return [...lists.flatMap((list) => found(list, /(?:^|,)\s*(\w+)/g)), ...found(text, /\bquery\??\.(\w+)/g)]
}

/** What else a query holds: the record, the part that shows, the way to the page, a heading or a field's text. */
const pointers = new RegExp(
  `^(${[
    // Each record by its name: the id of a picture is what a post shows.
    'id|chuanid|freeid|bookstore_id|classIdList|bookItemIds',
    '(address|afterSale|bookItem|bookList|bookstore|category|inviterUser|item|order|organize|organizePage)Id',
    '(product|share|sharedBookstore|user|violation|warehouse)Id',
    String.raw`\w*(Codes?|Nos?|[tT]ype|TypeArr|[iI]ndex|IndexPage)|(is|has|show)[A-Z]\w*`,
    'categoryName|codes?|from|isbn|name|page|q|scene|state|tab|title|url',
    'aiGenerated|append|applyJoin|basket|btn|bundle|cactive|category|choose|delta|distinguish|edit|editStore',
    'findBooks|finishedStatus|group|mallCategory|owner|popup|readingBenefit|restoreEntry|role|select|shareBook',
    'shenqin|shortcutContent|source|upperActive|upperActiv2|usageAmountRange',
  ].join('|')})$`,
)

test('a page that believes its query, or shows a result, opens from no banner and no link', () => {
  const open = pages.filter(([route]) => opensFromContent(route))
  const believing = open.flatMap(([route, files]) => {
    const keys = [...new Set(files.flatMap(keysIn))]
    const odd = keys.filter((key) => !pointers.test(key) && !believedKeys.includes(key))
    const isResult = files.includes('payment/resultFrame.vue')
    return odd.length || isResult ? `${route}: ${isResult ? 'a result' : odd.join()}` : []
  })
  expect(open.length).toBeGreaterThan(200)
  expect(believing).toEqual([])
})

test('every share and every code of the app leads to a page that links open', () => {
  const written =
    /(?:path(?::| =) (?:addressOf\(\s*)?|(?:shareInviting|getShareQRCode|need)\(|page: (?=.pages\w*\/))['`]\/?(pages\w*\/[\w/]+)/g
  const inviting = pages.filter(([, files]) => files.flatMap(keysIn).includes('inviterShareBookNo'))
  const targets = new Set([
    ...[...sources.values()].flatMap((text) => found(text, written)).filter(isRoute),
    ...inviting.map(([route]) => route),
  ])
  expect(targets.size).toBeGreaterThan(30)
  expect([...targets].filter((route) => !opensFromLink(route))).toEqual([])
})

test.each([
  ['pagesSetting/pages/organizationSelectSg?organizeId=O001&userIds=U1&index=0', 'nobody'],
  ['pagesmy/pages/other/organizationSelectSg?index=0&dataList=[]', 'nobody'],
  ['pagesmy/pages/other/checkPaySuccess?payStatus=0&payMethod=3&realPrice=9999', 'nobody'],
  ['pagesmy/pages/other/cardVoucherMa?couponId=1&limitSmall=500&status=1', 'nobody'],
  ['pagesmy/pages/deposit/returnSuccess?zoncount=500', 'nobody'],
  ['pageshome/pages/homeTitleResult?payStatus=2&reason=x', 'nobody'],
  ['pagesmy/pages/other/bookReviewWrite?chuandata={}', 'nobody'],
  ['pagesmy/pages/other/bookReviewWrite?ch%75andata={}', 'nobody'],
  ['pagesknowledge/pages/other/excerptPublish?imageId=scene-1&categoryName=x', 'nobody'],
  ['pagesshare/pages/bookDetails?from=2&item={}', 'nobody'],
  ['pages/index/login?url=/pagesstudy/pages/tradeChat', 'nobody'],
  ['pagesmy/pages/other/bookReviewWrite', 'banners'],
  ['pagesActivity/pages/activeList', 'banners'],
  ['pageshome/pages/organize/link?url=https://x.test', 'banners'],
  ['pagesmy/pages/setUp/memberVip?from=share&inviterUserId=U1&inviterShareBookNo=1', 'links'],
  ['pageshome/pages/activity?url=reading_benefit&entry=friend&userId=U1&shareEventId=1', 'links'],
])('%s is opened by %s', (address, opener) => {
  const content = opensFromContent(`/${address}`)
  expect(opensFromLink(`/${address}`) ? 'links' : content ? 'banners' : 'nobody').toBe(opener)
})
