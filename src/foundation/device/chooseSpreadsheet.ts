import { chooseFiles } from '@/phone/pictures'
import { platform } from '@/phone/platform'
import { showToast } from '@/runtime/overlays'

/** One Excel file; undefined when none was chosen, or after the toast that refuses another kind of file. */
export async function chooseSpreadsheet() {
  const [file] = await chooseFiles({ extensions: ['xls', 'xlsx'] })
  // The picker of iOS keeps to the extensions by itself, and takes them in capitals too.
  if (!file || platform === 'ios' || /\.xlsx?$/.test(file.name)) return file
  showToast('暂不支持该文件格式')
}
