import type { SweepLines } from '../../pages'

export default {
  'pageshome/pages/other/persionCenter': { query: { userId: 'U1002' } },
  'pageshome/pages/other/sharedBooks': { query: { userId: 'U1002' } },
  'pagesmy/pages/other/followsList': { query: { userName: '林间', followsType: 1 } },
  'pagesmy/pages/other/customHome': { query: { userId: 'U1001' } },
} satisfies SweepLines
