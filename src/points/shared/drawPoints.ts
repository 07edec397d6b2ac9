import { getShareQRCode, invitationPage, ownShareBookNo } from '@/foundation/share/shareCode'
import { removeLocalFile } from '@/phone/localFiles'
import { productName } from '@/sharecards/kit/brand'
import { drawCard } from '@/sharecards/kit/pen'
import { getNetworkImage } from '@/sharecards/kit/pictures'

async function invitationCode() {
  const scene = ownShareBookNo()
  const file = scene ? await getShareQRCode(invitationPage, scene) : undefined
  const code = await getNetworkImage(file)
  removeLocalFile(file)
  return code
}

/** Draws the points share card with whichever of banner and code can be had. Empty when the export fails. */
export async function drawPoints(bannerAddress: string) {
  const [code, banner] = await Promise.all([invitationCode(), getNetworkImage(bannerAddress)])
  return drawCard({ width: 288, height: 320 }, (pen) => {
    pen.ground('#fff')
    pen.picture(banner, 0, 0, 288, 240)
    if (!code) return
    pen.drawCircleImage(code, 16, 255, 25)
    pen.rule(78, 265, 78, 295, '#ddd')
    pen.text(productName, 93, 275, { size: 15, weight: 700 })
    pen.text('一起分享读书', 93, 295, { size: 12 })
  }).catch(() => '')
}
