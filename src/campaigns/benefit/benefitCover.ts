import { wait } from '@/foundation/async/wait'
import { getBase64 } from '@/foundation/request'
import { dataAddress } from '@/foundation/format/images'
import { envVersion } from '@/foundation/share/appShare'
import { TIMELINE_SHARE_FALLBACK } from '@/foundation/share/share'
import { drawCard, type CardFile, type Pen } from '@/sharecards/kit/pen'
import { getNetworkImage } from '@/sharecards/kit/pictures'
import { colors } from '@/theme/tokens'
import { coverFailed } from '../shared/benefitShare'

const codeLimit = 35_000
const drawingLimit = 8000

const centred = (size: number) => ({ size, color: colors.brand.pressed, align: 'center' }) as const

function fail(message: string): never {
  throw new Error(message)
}

const shareIcon = async () => (await getNetworkImage(TIMELINE_SHARE_FALLBACK)) ?? fail(coverFailed)

/** The mini-program code of the benefit's page. */
async function downloadBenefitCode() {
  const page = 'pageshome/pages/activity'
  const fields = { page, scene: 'url=reading_benefit', env_version: envVersion(), width: 430 }
  const bytes = await Promise.race([
    getBase64('/client/WechatApplet/getShareQRCode', fields),
    wait(codeLimit),
  ])
  return (bytes && (await getNetworkImage(dataAddress(bytes)))) ?? fail('活动码加载失败，请重试')
}

function draw(card: CardFile, paint: (pen: Pen) => void) {
  const drawn = drawCard({ ...card, type: 'jpeg' }, (pen) => {
    pen.ground(colors.white)
    paint(pen)
  }).catch(() => fail(coverFailed))
  return Promise.race([drawn, wait(drawingLimit).then(() => fail('分享图片准备超时'))])
}

/** The square picture that is posted to the timeline: the app's icon above its motto. */
export async function drawPlainCover() {
  const icon = await shareIcon()
  return draw({ width: 600, height: 600, scale: 1000 / 600 }, (pen) => {
    pen.drawCenterCrop(icon, 140, 45, 320, 320)
    pen.text('全民共享阅读', 300, 500, centred(72))
  })
}

/** The picture of a shared link: the benefit's slogan above its code. */
export async function drawCodeCard() {
  const [icon, code] = await Promise.all([shareIcon(), downloadBenefitCode()])
  return draw({ width: 360, height: 380, scale: 2.5 }, (pen) => {
    pen.context.textBaseline = 'middle'
    pen.drawCenterCrop(icon, 140, 10, 80, 80)
    pen.lines(['万本好书共享读', '阅读好礼免费领'], 180, 116, 42, centred(36))
    pen.picture(code, 106, 200, 148, 148)
    pen.text('长按识别，免费领取阅读好礼', 180, 360, centred(14))
  })
}
