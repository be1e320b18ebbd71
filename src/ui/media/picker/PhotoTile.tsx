/*
 * Shows one photo of the grid with two separate buttons, one for the preview and one for
 * selecting. The tile keeps no state: it derives its look from the picker's slots.
 */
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

/** A photo with a mark that selects it. A tap anywhere else opens the preview. */
export const PhotoTile = observer(function PhotoTile({ path, picker, onPreview }: Props) {
  // The position is -1 for a photo that isn't chosen. Slot 0 is a valid place, hence the
  // comparison with 0; its mark reads 1.
  const slot = picker.slots.indexOf(path)
  const isSelected = slot >= 0
  // A chosen photo keeps its own veil even when `canSubmit` holds; the others then get the `full`
  // one.
  const veil = isSelected ? styles.chosen : picker.canSubmit ? styles.full : ''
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
        aria-pressed={isSelected}
        onClick={() => picker.togglePhoto(path)}
      >
        <span className={isSelected ? styles.number : styles.empty}>{isSelected && slot + 1}</span>
      </button>
    </div>
  )
})
