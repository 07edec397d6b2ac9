// The image service: uploads are kept until the server ends, everything else is drawn when it is asked for.
import { newId } from '../framework/ids'
import type { Db } from '../framework/records'
import { bytes, get, httpStatus, post, refuse, type Answer, type Call } from '../framework/routes'
import { mayFetch } from '../knowledge/bookNote'
import { avatar } from '../pictures/avatars'
import { backCover, frontCover, spine } from '../pictures/covers'
import { document } from '../pictures/document'
import { melody } from '../pictures/melody'
import { photoOf, turned } from '../pictures/photo'
import { pavilionPhoto, scene } from '../pictures/scenes'
import { pavilionOf } from '../records/pavilions'

const covers = { cover: frontCover, back: backCover, spine }

/** Ids: cover-1, back-1, spine-1 by title; avatar-1; scene-1; pavilion-001-1. */
function drawing(db: Db, id: string) {
  const [kind = '', first = '', second = ''] = id.split('-')
  if (kind === 'avatar') return avatar(id)
  if (kind === 'scene') return scene(id)
  const pavilion = kind === 'pavilion' && pavilionOf(db, first)
  if (pavilion) return pavilionPhoto(pavilion, second)
  const title = db.titles[Number(first) - 1]
  return title && covers[kind as keyof typeof covers]?.(title)
}

/** audio-1-200: a tune of 200 seconds; document-1: the attachment of a note. */
function file(db: Db, id: string) {
  const [kind, , seconds] = id.split('-')
  if (kind === 'audio') return { type: 'audio/wav', bytes: melody(id, Math.min(Number(seconds) || 180, 900)) }
  const note = kind === 'document' && db.bookNotes.find(({ fileId }) => fileId === id)
  if (note)
    return {
      type: 'application/pdf',
      bytes: document([`《${note.categoryName}》`, '', ...note.comment.split(/(?<=。)/)]),
    }
}

async function download(call: Call): Promise<Answer> {
  const { db } = call
  const { imageId } = call.fields
  if (!mayFetch(call, imageId)) return httpStatus(403, { status: 403, message: 'not paid' })
  const upload = db.uploads.get(imageId)
  if (upload && upload.type !== 'image/svg+xml') return served(upload.bytes, upload.type)
  const made = !upload && file(db, imageId)
  if (made) {
    // A player asks for the same file in many pieces.
    db.uploads.set(imageId, made)
    return served(made.bytes, made.type)
  }
  const picture = upload ? upload.bytes.toString() : drawing(db, imageId)
  return picture
    ? served(await photoOf(picture), 'image/jpeg')
    : httpStatus(404, { status: 404, message: `no file ${imageId}` })
}

/** Uploads come from outside: nothing in them may run as a page of this server. */
const served =
  (content: Buffer | string, type: string): Answer =>
  (request, response) => {
    response.setHeader(
      'content-security-policy',
      "sandbox; default-src 'none'; img-src data:; style-src 'unsafe-inline'",
    )
    response.setHeader('x-content-type-options', 'nosniff')
    bytes(content, type, { keep: true })(request, response)
  }

get('/sso/image/download', download)
get('/sso/image/videoByImageId', download)

const upload =
  (turn = false) =>
  async ({ db, files: [file] }: Call) => {
    if (!file?.bytes.length) refuse('请选择文件')
    const imageId = newId('IM')
    const picture = turn && (await turned(file.bytes))
    db.uploads.set(imageId, picture ? { type: 'image/jpeg', bytes: picture } : file)
    return { imageId }
  }

post('/sso/image/upload', upload())
post('/sso/image/uploadVagueByFile', upload())
post('/sso/image/rotateImage', upload(true))

/** No video is decoded here: a drawing stands in for its first frame. */
get('/sso/image/generateImageByVideoImageId', ({ db, fields: { imageId } }) =>
  db.uploads.has(imageId) ? { imageId: 'scene-1' } : refuse('视频不存在'),
)
