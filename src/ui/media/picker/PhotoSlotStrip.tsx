/*
 * Draws one tile per slot of the picker and marks the slot that is current. Tapping a tile makes
 * its slot current, and the badge of a filled slot empties it again; both go through the picker,
 * whose change renders the strip anew.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import { NetworkImage } from '../../widgets/images/NetworkImage'
import type { ImagePickerController } from './ImagePickerController'
import styles from './PhotoSlotStrip.module.css'
import { Thumbnail } from './Thumbnail'

/** The slots to fill, with the photos chosen so far. */
export const PhotoSlotStrip = observer(function PhotoSlotStrip({
  picker,
}: {
  picker: ImagePickerController
}) {
  const { slots, currentSlot, options } = picker
  return (
    <div className={styles.strip}>
      {slots.map((path, slot) => {
        // Initial images belong to slots by position, and the list may be missing or shorter than
        // the slots. A chosen path takes precedence. Without one the initial image is shown, but
        // the badge keeps the slot's number, counted from 1, instead of offering to delete.
        const initialImage = options.initialImages?.[slot]
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: slots never change their order
          <div key={slot} className={styles.slot}>
            <button
              type="button"
              className={`${styles.tile} ${slot === currentSlot ? styles.current : ''}`}
              aria-label={`${S.current.photo} ${slot + 1}`}
              aria-current={slot === currentSlot}
              onClick={() => picker.selectSlot(slot)}
            >
              {path ? (
                <Thumbnail path={path} />
              ) : (
                initialImage && <NetworkImage url={initialImage} placeholder={null} />
              )}
            </button>
            {path ? (
              <button
                type="button"
                className={styles.badge}
                aria-label={S.current.delete}
                onClick={() => picker.clearSlot(slot)}
              >
                <i className={styles.minus} />
              </button>
            ) : (
              <span className={styles.badge}>
                <i className={styles.number}>{slot + 1}</i>
              </span>
            )}
          </div>
        )
      })}
    </div>
  )
})
