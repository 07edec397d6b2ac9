import type { AccessKind, AndroidPermission } from '@/phone/permissions'
import { showAuthTipModal, type ExplainedPermission } from './authorize'
import {
  androidAnswers,
  explanations,
  judgeIosPermission,
  requestAndroidPermission,
  type Explanation,
} from './permission'

interface Step {
  /** Says beforehand what the permission is for. */
  explained?: ExplainedPermission
  android: AndroidPermission
  ios?: AccessKind
  settings?: Explanation
}

const explained = (permission: ExplainedPermission) => ({ explained: permission, android: permission })

const steps = {
  // An iPhone's refusal comes with the position's failure, about which each page has its own words.
  location: explained('android.permission.ACCESS_FINE_LOCATION'),
  camera: { ...explained('android.permission.CAMERA'), ios: 'camera', settings: explanations.camera },
  album: {
    ...explained('android.permission.READ_EXTERNAL_STORAGE'),
    ios: 'photoLibrary',
    settings: explanations.album,
  },
  /** Writing into the album. */
  saving: {
    android: 'android.permission.WRITE_EXTERNAL_STORAGE',
    ios: 'photoAdding',
    settings: explanations.album,
  },
  phone: { ...explained('android.permission.CALL_PHONE'), settings: explanations.phone },
} satisfies Record<string, Step>

/**
 * Shows the rationale and requests the permission. Who has refused it for good is offered the settings: then the page
 * must not ask as well.
 */
export async function askPermission(
  kind: keyof typeof steps,
  settings?: Explanation,
): Promise<'granted' | 'refused' | 'settingsOffered'> {
  const step: Step = steps[kind]
  if (step.ios && !(await judgeIosPermission(step.ios))) return 'settingsOffered'
  if (step.explained && !(await showAuthTipModal(step.explained))) return 'refused'
  const answer = await requestAndroidPermission(step.android, settings ?? step.settings)
  if (answer === androidAnswers.granted) return 'granted'
  return answer === androidAnswers.refusedForGood ? 'settingsOffered' : 'refused'
}

/** True if the permission is granted, after the same steps. */
export const withPermission = async (kind: keyof typeof steps, settings?: Explanation) =>
  (await askPermission(kind, settings)) === 'granted'
