import { bytes, get } from '../framework/routes'
import { qrCode } from '../pictures/qrCode'

get('/client/QrCode/generateCode', ({ fields }) => bytes(qrCode(fields.content), 'image/png'))
get('/client/applet/QrCode/generateCode', ({ fields }) => bytes(qrCode(fields.content), 'image/png'))
