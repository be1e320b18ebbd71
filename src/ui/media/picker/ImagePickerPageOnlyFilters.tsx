/*
 * Renders a page for putting photos into slots, with one controller holding the state that the
 * grid, the slot strip and the footer share. Taps in the grid and strip change the controller, and
 * the observer renders the footer again when `canSubmit` or `filledCount` changes.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import { ImagePickerController, type ImagePickerOptions } from './ImagePickerController'
import { PhotoGrid } from './PhotoGrid'
import { PhotoSlotStrip } from './PhotoSlotStrip'
import styles from './PickerPage.module.css'

/** Lets the user fill a number of slots with one photo each. */
export const ImagePickerPageOnlyFilters = observer(function ImagePickerPageOnlyFilters(
  options: ImagePickerOptions,
) {
  // Created in the state initializer, so that the filled slots survive each render. Options passed
  // in later renders are ignored.
  const [picker] = useState(() => new ImagePickerController(options))
  const { canSubmit, filledCount } = picker
  useEffect(() => void picker.start(), [picker])

  const takePhoto = async () => {
    // Read before the await, because another page may be on top by the time the photo is there.
    const page = navigator.top!
    if (await picker.takePhoto()) navigator.remove(page)
  }
  const submit = () => {
    // Closes this page first, so that the pop can't hit a page opened during `submit`.
    navigator.pop()
    picker.submit()
  }
  return (
    <div className={styles.page}>
      <header className={styles.bar}>
        <button type="button" onClick={() => navigator.pop()}>
          {S.current.cancel}
        </button>
      </header>
      <PhotoGrid picker={picker} onOpenCamera={takePhoto} onOpenGallery={() => picker.pickFromGallery()} />
      <PhotoSlotStrip picker={picker} />
      <footer className={styles.footer}>
        <p className={canSubmit ? undefined : styles.waiting}>
          {S.current.selectNumImages(options.maxCount)}
        </p>
        <button type="button" className={styles.done} disabled={!canSubmit} onClick={submit}>
          {S.current.done}
          {filledCount > 0 && `(${filledCount})`}
        </button>
      </footer>
    </div>
  )
})
