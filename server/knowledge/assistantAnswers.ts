import type { Db } from '../framework/records'
import { hash } from '../framework/random'
import type { BookCategory } from '../records/titles'

const guides: [RegExp, string][] = [
  [
    /共享|享豆/,
    `## 把书共享出去
1. 在首页点 **共享**，选择自送或快递。
2. 管理员验收后，图书会在书阁上架。
3. 有人借阅时，你会得到收益。

想念它了，随时可以申请取回。`,
  ],
  [
    /借书|借阅|还书|归还|续借/,
    `## 借书只要三步
1. 在 **书城** 找到想读的书，放进书篮。
2. 选择到书阁自取或快递到家，然后结算。
3. 读完后在借阅单里点 **我要还书**。

没读完也不用着急，到期前可以续借。`,
  ],
  [
    /买|卖/,
    `## 买书和卖书
- **买书：**在图书页选择新书或二手书，二手书可以挑品相。
- **卖书：**开通个人书房，拍照发布，自己定价。`,
  ],
]

const firstSentence = (text: string) => /^.*?[。！？]/.exec(text)?.[0] ?? text

const listOf = (titles: BookCategory[]) =>
  titles
    .map(
      ({ categoryName, author, contentIntroduction }, place) =>
        `${place + 1}. **《${categoryName}》**${author}\n   ${firstSentence(contentIntroduction)}`,
    )
    .join('\n')

function about(title: BookCategory, all: BookCategory[]) {
  const alike = all.filter((other) => other !== title && other.classification2 === title.classification2)
  return [
    `《${title.categoryName}》是 **${title.author}** 的作品，由${title.publisher}出版。`,
    `## 讲了什么\n${title.contentIntroduction}`,
    title.authorIntroduction && `## 关于作者\n${title.authorIntroduction}`,
    alike.length && `## 接着可以读\n${listOf(alike.slice(0, 3))}`,
  ]
    .filter(Boolean)
    .join('\n\n')
}

/** The answer in Markdown: about a title, an author, the service or a class of books; else a recommendation. */
export function answerTo(db: Db, question: string) {
  const all = db.titles.filter(({ author }) => author)
  const named = all.find(({ categoryName }) =>
    question.includes(categoryName.length > 1 ? categoryName : `《${categoryName}》`),
  )
  if (named) return about(named, all)

  const works = all.filter(({ author }) => question.includes(author))
  if (works.length) return `书阁里有 **${works[0]!.author}** 的这些作品：\n\n${listOf(works)}`

  const guide = guides.find(([words]) => words.test(question))
  if (guide) return guide[1]

  const asked = db.classifications.find(({ classification }) => question.includes(classification))
  const inClass = all.filter(
    (title) => asked && (title.classification3 || title.classification2).startsWith(asked.id),
  )
  const choice = (inClass.length ? inClass : all)
    .toSorted((one, other) => hash(question + one.id) - hash(question + other.id))
    .slice(0, 8)
  return `## 为你挑了 ${choice.length} 本书\n${listOf(choice)}\n\n点书名可以查看详情。告诉我你最近喜欢的一本，我还能挑得更准。`
}
