import { imgHttp } from '@/foundation/format/images'

function sourceOf(source: string) {
  if (/^https?:\/\//i.test(source)) return source
  const named = new URLSearchParams(/imageId=.*/.exec(source)?.[0]).get('imageId')
  return imgHttp() + encodeURIComponent(named ?? source.replace(/^\/+/, ''))
}

/** A description in HTML or plain text, as HTML whose pictures load and fit. It still has to be sanitised. */
export function formatProductBrief(brief?: string | null) {
  const text = String(brief ?? '').trim()
  const isHtml = /<[a-z][^>]*>/i.test(text)
  // A parsed document is inert: nothing in it loads or runs.
  const { body } = new DOMParser().parseFromString(isHtml ? text : '', 'text/html')
  if (!isHtml) {
    const lines = text.split(/[\r\n]+/).flatMap((line) => line.trim() || [])
    body.append(...lines.map((textContent) => Object.assign(document.createElement('div'), { textContent })))
  }
  for (const picture of body.querySelectorAll('img')) {
    const source = picture.getAttribute('src')
    if (source) picture.setAttribute('src', sourceOf(source))
    for (const size of ['width', 'height']) picture.style.removeProperty(size)
    picture.style.cssText += 'max-width:100%;height:auto;display:block;'
  }
  return body.innerHTML
}
