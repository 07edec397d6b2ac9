import { fileAddress, fileName, safeFileName, saveToDesk } from './localFiles'
import { isNative } from './platform'

export interface DownloadOptions {
  url: string
  headers?: Record<string, string>
  /** A subfolder of the app's documents, so that equal file names of different owners don't collide. */
  folder?: string
  /** Untrusted; it is sanitised here. */
  name: string
  retries?: number
}

export interface Download {
  /** The HTTP status; 0 without a response. */
  status: number
  /** The local path; only with the status 200. */
  path?: string
  message?: string
}

/** Downloads are independent: one that fails doesn't affect the others. */
export async function downloadFile({ retries = 0, ...options }: DownloadOptions): Promise<Download> {
  const { folder, name } = options
  const file = { ...options, folder: folder && safeFileName(folder), name: safeFileName(name) }
  for (let left = retries; ; left--) {
    const download = await (isNative ? toPhone(file) : toMemory(file))
    if (download.status || left <= 0) return download
  }
}

const toPhone = async (options: DownloadOptions): Promise<Download> =>
  (await import('./native/files')).download(options)

async function toMemory({ url, headers, name }: DownloadOptions): Promise<Download> {
  try {
    const reply = await fetch(url, { headers })
    if (reply.status !== 200) return { status: reply.status }
    return { status: 200, path: fileAddress(await reply.blob(), name) }
  } catch (error) {
    return { status: 0, message: (error as Error).message }
  }
}

/** Shows a local file with whatever the phone has for its kind; a browser keeps it among its downloads. */
export async function openFile(path: string): Promise<boolean> {
  if (isNative) return (await import('./native/files')).open(path)
  saveToDesk(path, fileName(path))
  return true
}

export const readLocal = async (path: string): Promise<Blob> => (await fetch(path)).blob()
