import type { LocalServer } from '../../server/index'
import type { SweepLines } from '../pages'

const ownClockIn = ({ clockIns }: LocalServer['db']) => ({
  query: { chuanid: clockIns.find(({ userId }) => userId === 'U1001')!.id },
})

const canvasInfo = { monthClockDay: '12', yearClockDay: '96', continuousClockDay: '7', totalClockDay: '128' }

export default {
  'pagesListening/listeningDetails': ({ recordings }) => ({ query: { id: recordings[2]!.id } }),
  'pagesclock/pages/readClock': ownClockIn,
  'pagesclock/pages/readClockDetails': ownClockIn,
  'pagesclock/pages/clockShare': { query: { canvasInfo: JSON.stringify(canvasInfo) } },
  'pagesclock/pages/timedFinish': { query: { thisReadTime: 25 } },
  'pagesclock/pages/timeingFinish': { query: { thisReadTime: 42 } },
} satisfies SweepLines
