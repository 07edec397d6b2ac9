import { bytes, get } from '../framework/routes'
import { qrCode } from '../pictures/qrCode'

/** The poster with the code of the customer service's WeChat account. */
get('/commonIcon/customerService.jpg', () =>
  bytes(qrCode('Pagora 客服（样张，仅供演示）', 16, 4), 'image/png'),
)
