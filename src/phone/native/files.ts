import { Capacitor } from '@capacitor/core'
import { FileTransfer, type FileTransferError } from '@capacitor/file-transfer'
import { FileViewer } from '@capacitor/file-viewer'
import { Directory, Filesystem } from '@capacitor/filesystem'
import type { Download, DownloadOptions } from '../files'

/** The app's own documents, no other app's files; Android 8 to 10 still ask for a permission at the first download. */
const directory = Directory.External

export async function download({ url, headers, folder = '', name }: DownloadOptions): Promise<Download> {
  try {
    const path = folder ? `${folder}/${name}` : name
    // Rejects when the folder is there already.
    if (folder) await Filesystem.mkdir({ directory, path: folder, recursive: true }).catch(() => undefined)
    const { uri } = await Filesystem.getUri({ directory, path })
    await FileTransfer.downloadFile({ url, headers, path: uri })
    return { status: 200, path: Capacitor.convertFileSrc(uri) }
  } catch (error) {
    const { data, message } = error as { data?: FileTransferError; message: string }
    return { status: data?.httpStatus ?? 0, message }
  }
}

export async function open(path: string): Promise<boolean> {
  try {
    const file = path.replace(/^.*\/_capacitor_file_/, 'file://')
    await FileViewer.openDocumentFromLocalPath({ path: file })
    return true
  } catch {
    return false
  }
}
