import { bytes, get } from '../framework/routes'
import { qrCode } from '../pictures/qrCode'

/** The code by which a reader reaches customer service. */
get('/homeImg/qrcode.jpg', () => bytes(qrCode('Pagora customer service'), 'image/png'))
