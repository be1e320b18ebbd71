import { lazy } from 'react'
import { navigator } from '../../../core/navigator/Navigator'

const CameraPickerPage = lazy(() =>
  import('./CameraPickerPage').then((module) => ({ default: module.CameraPickerPage })),
)

/** The app's own camera. Resolves to the photo, or to undefined when the user took none. */
export const openCameraPickerPage = (): Promise<File | undefined> =>
  navigator.push<File>({ name: '/CameraPicker', kind: 'page', render: () => <CameraPickerPage /> })
