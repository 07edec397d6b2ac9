import type { SweepLines } from '../../pages'

export default {
  'pageshome/pages/selectContent': { storage: { selectContent: '【AI 生成内容】\n先读《呐喊》。' } },
} satisfies SweepLines
