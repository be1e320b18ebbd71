import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import { cameraPage } from '../../pages'
import { ImagePickerController } from './ImagePickerController'
import { importedPhotos } from './importedPhotos'
import { openPhotoPreview } from './openPhotoPreview'
import { PhotoGrid } from './PhotoGrid'
import styles from './PickerPage.module.css'

/** Lets the user choose one photo and closes with its local path. New photos need no confirmation. */
export const SinglePhotoPickerPage = observer(function SinglePhotoPickerPage() {
  const [picker] = useState(() => new ImagePickerController({ maxCount: 1, onSelected: () => {} }))
  const selectedPath = picker.slots[0]
  useEffect(() => void picker.loadRecentPhotos(), [picker])

  /**
   * Closes the page with a new photo. Removes this page instead of the top one, because the user may have navigated
   * while the photo was processed.
   */
  const closeWith = async (getPhoto: () => Promise<File | undefined>) => {
    const page = navigator.top!
    const photo = await getPhoto()
    const [path] = photo ? await importedPhotos.add([photo]) : []
    if (path) navigator.remove(page, path)
  }
  const pickPhoto = async () => (await importedPhotos.pickFromGallery({ multiple: false }))[0]

  return (
    <div className={styles.page}>
      <header className={styles.bar}>
        <button type="button" onClick={() => navigator.pop()}>
          {S.current.cancel}
        </button>
      </header>
      <PhotoGrid
        picker={picker}
        onOpenCamera={() => closeWith(() => cameraPage.open())}
        onOpenGallery={() => closeWith(pickPhoto)}
      />
      <footer className={styles.footer}>
        <button
          type="button"
          className={styles.preview}
          disabled={!selectedPath}
          onClick={() => openPhotoPreview([selectedPath!], 0)}
        >
          {S.current.preview}
        </button>
        <button
          type="button"
          className={styles.done}
          disabled={!selectedPath}
          onClick={() => navigator.pop(selectedPath)}
        >
          {S.current.confirm}
        </button>
      </footer>
    </div>
  )
})
