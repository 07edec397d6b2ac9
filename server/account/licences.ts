import { bytes, get } from '../framework/routes'
import { photoOf } from '../pictures/photo'
import { rect, serif, svg, text } from '../pictures/svg'

const licences = { businessLicense: '营业执照', publicationLicense: '出版物经营许可证' }
const centred = `text-anchor="middle" ${serif}`

for (const [file, title] of Object.entries(licences)) {
  const specimen = svg(
    1000,
    700,
    rect(0, 0, 1000, 700, '#FBF7EC'),
    rect(40, 40, 920, 620, 'none', 'stroke="#C9A75A" stroke-width="6"'),
    text(500, 300, 72, '#8A6A22', title, centred),
    text(500, 430, 36, '#8A929E', '样张 · 仅供演示', centred),
  )
  get(`/mainPackageImg/${file}.png`, async () => bytes(await photoOf(specimen), 'image/jpeg'))
}
