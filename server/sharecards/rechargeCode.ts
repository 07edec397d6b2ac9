import { bytes, get } from '../framework/routes'
import { qrCode } from '../pictures/qrCode'

get('/homeImg/h5zhuanyon.png', () => bytes(qrCode('pagesmy/pages/balance/recharge'), 'image/png'))
