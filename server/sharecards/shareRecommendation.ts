import { get } from '../framework/routes'

const phrases = ['值得一读再读。', '一口气读完了！', '文字很美。', '适合和孩子一起读。', '读完很受启发。']

/** The quick phrases for a recommendation. */
get('/client/shareRecommendation/query', () => phrases.map((context) => ({ context })))
