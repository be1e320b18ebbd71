import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import type { ImagePickerController } from './ImagePickerController'
import styles from './PhotoTile.module.css'
import { Thumbnail } from './Thumbnail'

interface Props {
  path: string
  picker: ImagePickerController
  onPreview: () => void
}

/** A photo to choose by its mark, or to look at by a tap beside it. */
export const PhotoTile = observer(function PhotoTile({ path, picker, onPreview }: Props) {
  const slot = picker.slots.indexOf(path)
  const isChosen = slot >= 0
  const veil = isChosen ? styles.chosen : picker.canSubmit ? styles.full : ''
  return (
    <div className={styles.tile}>
      <button type="button" className={styles.photo} aria-label={S.current.preview} onClick={onPreview}>
        <Thumbnail path={path} />
        <span className={`${styles.veil} ${veil}`} />
      </button>
      <button
        type="button"
        className={styles.mark}
        aria-label={S.current.select}
        aria-pressed={isChosen}
        onClick={() => picker.togglePhoto(path)}
      >
        <span className={isChosen ? styles.number : styles.empty}>{isChosen && slot + 1}</span>
      </button>
    </div>
  )
})
