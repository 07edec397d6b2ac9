import { useLocalFile } from './kit/useLocalFile'

/** The preview of a post's poster, with the listeners for its `poster-card`: it outlives a save, but not a close. */
export function usePostPoster(hide: () => void) {
  const posterImg = useLocalFile()

  function close() {
    hide()
    posterImg.value = ''
  }

  return { posterImg, listeners: { close, saved: hide, failed: hide } }
}
