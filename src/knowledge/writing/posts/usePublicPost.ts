import { reactive, ref } from 'vue'
import { imageIds } from '@/foundation/format/images'
import type { Source } from '@/phone/pictureSource'
import { removeStorage } from '@/phone/storage'
import { onUnload, usePage } from '@/runtime/pages'
import { noteDetail, noteTypes } from '../../shared/bookNote'
import { morePictures } from '../../shared/writing/pictures'
import { useOpening } from '../../shared/writing/useOpening'
import { savePost, usePublishing } from '../../shared/writing/usePublishing'

/** A creation or a picture post: text and pictures, always public. */
export function usePublicPost(type: 'creation' | 'pictures', next?: (id: string) => unknown) {
  const { id, from } = usePage().query
  const post = reactive({ title: '', comment: '' })
  const pictures = ref<string[]>([])
  const { saving, screened, publish } = usePublishing({ id, from, firstType: 'start', next })

  const opening = useOpening(id, async (id) => {
    const record = (await noteDetail(id)).data
    if (!record) return false
    Object.assign(post, { title: record.title ?? '', comment: record.comment ?? '' })
    pictures.value = imageIds(record.imageId)
    return true
  })
  onUnload(() => removeStorage('bookReviewShu'))

  async function addPictures(source: Source) {
    const ids = await morePictures(source, pictures.value.length)
    pictures.value.push(...ids)
  }

  async function send() {
    const body = {
      id: id || undefined,
      title: id && type === 'pictures' ? undefined : post.title,
      comment: post.comment,
      imageId: pictures.value.join(','),
      paymentType: 1,
      privacyStatus: 2,
      noteType: noteTypes[type],
    }
    if (await screened(body.comment)) return savePost('bookNote', body, id)
  }

  /** Publishes when `complete` says that nothing is missing. */
  const submit = (complete: () => boolean) => publish(async () => (complete() ? send() : undefined))

  return { post, pictures, opening, saving, addPictures, submit }
}
