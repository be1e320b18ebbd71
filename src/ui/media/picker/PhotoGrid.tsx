/*
 * Lays out the photos to choose from, together with the buttons that bring in new ones. Recent
 * photos come from the page's own picker, while the imported ones come from a store shared by the
 * whole app, so they are still there when another picker opens. Each tile gets the picker for
 * selecting, and a callback that opens the preview on the list it belongs to.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { S } from '../../../l10n/S'
import { nextPaint } from '../../screen/nextPaint'
import { Spinner } from '../../widgets/Spinner'
import { SvgIcon } from '../../widgets/SvgIcon'
import type { ImagePickerController } from './ImagePickerController'
import { importedPhotos } from './importedPhotos'
import { openPhotoPreview } from './openPhotoPreview'
import styles from './PhotoGrid.module.css'
import { PhotoTile } from './PhotoTile'

interface Props {
  picker: ImagePickerController
  onOpenCamera: () => void
  onOpenGallery: () => void
}

/** How many photos are rendered with the page. The others follow after the first paint, so that it opens faster. */
const initialPhotoCount = 6

/** Recently used photos, buttons for camera and gallery, and the photos added since the app was opened. */
export const PhotoGrid = observer(function PhotoGrid({ picker, onOpenCamera, onOpenGallery }: Props) {
  const { recentPhotos } = picker
  const { photos, isImporting } = importedPhotos
  const [isPainted, setPainted] = useState(false)
  // Renders a second time once the first paint is done, now with the full list.
  useEffect(() => void nextPaint().then(() => setPainted(true)), [])
  // A running import doesn't count as empty, since its spinner already takes a place in the grid.
  const isEmpty = recentPhotos.length + photos.length === 0 && !isImporting
  // Takes the whole list first and returns the callback for `map`. The imported photos may be cut
  // to the first six, but the preview still gets all of them. The indexes agree because the cut
  // keeps the start of the list: the tile at 4 is also photo 4 in the preview.
  const renderTile = (paths: readonly string[]) => (path: string, index: number) => (
    <PhotoTile key={path} path={path} picker={picker} onPreview={() => openPhotoPreview(paths, index)} />
  )
  return (
    <div className={styles.photos}>
      {recentPhotos.length > 0 && (
        <>
          <h2 className={styles.heading}>{S.current.recentlyUsedImages}</h2>
          <div className={styles.recent}>{recentPhotos.map(renderTile(recentPhotos))}</div>
        </>
      )}
      <div className={`${styles.grid} ${isEmpty ? styles.empty : ''}`}>
        <button type="button" className={styles.source} onClick={onOpenCamera}>
          <SvgIcon name="icon_camera" size={32} />
          {S.current.camera}
        </button>
        <button type="button" className={styles.source} onClick={onOpenGallery}>
          <SvgIcon name="icon_album" size={32} />
          {S.current.album}
        </button>
        {isImporting && (
          <span className={styles.source}>
            <Spinner size={24} />
          </span>
        )}
        {(isPainted ? photos : photos.slice(0, initialPhotoCount)).map(renderTile(photos))}
      </div>
    </div>
  )
})
