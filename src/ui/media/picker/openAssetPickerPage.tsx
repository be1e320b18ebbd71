import { lazy } from 'react'
import { navigator } from '../../../core/navigator/Navigator'

const AssetPickerPage = lazy(() =>
  import('./AssetPickerPage').then((module) => ({ default: module.AssetPickerPage })),
)

/** Resolves to the local path of the photo that the user has chosen or taken, or to undefined. */
export const openAssetPickerPage = (): Promise<string | undefined> =>
  navigator.push<string>({ name: '/AssetPicker', kind: 'page', render: () => <AssetPickerPage /> })
