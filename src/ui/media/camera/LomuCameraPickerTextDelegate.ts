import { S } from '../../../l10n/S'
import type { Flash, Lens } from '../../../platform/media/Camera'

/** Labels of the camera's buttons. */
export const LomuCameraPickerTextDelegate = {
  lensLabel: (lens: Lens): string =>
    ({ front: S.current.front, rear: S.current.rear, external: S.current.external })[lens],

  flashModeLabel(flash: Flash): string {
    const mode = {
      off: S.current.close,
      auto: S.current.auto,
      flash: S.current.flashOnCapture,
      torch: S.current.alwaysFlash,
    }[flash]
    return `${S.current.flashMode}: ${mode}`
  },
}
