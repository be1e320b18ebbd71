import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { S } from '../../../l10n/S'
import { painted } from '../../screen/painted'
import { PictureIcon } from '../../widgets/PictureIcon'
import { Spinner } from '../../widgets/Spinner'
import type { ImagePickerController } from './ImagePickerController'
import styles from './PhotoGrid.module.css'
import { PhotoTile } from './PhotoTile'
import { photoLibrary } from './photoLibrary'
import { previewPhotos } from './previewPhotos'

interface Props {
  picker: ImagePickerController
  onCamera: () => void
  onGallery: () => void
}

/** So many are drawn with the page; the others follow a frame later, while it still comes in. */
const firstDrawing = 6

/** The photos at hand: those used last, the ways to more, and those of this run of the app. */
export const PhotoGrid = observer(function PhotoGrid({ picker, onCamera, onGallery }: Props) {
  const { recent } = picker
  const { photos, isReading } = photoLibrary
  const [isPainted, setPainted] = useState(false)
  useEffect(() => void painted().then(() => setPainted(true)), [])
  const isEmpty = recent.length + photos.length === 0 && !isReading
  const tile = (paths: readonly string[]) => (path: string, index: number) => (
    <PhotoTile key={path} path={path} picker={picker} onPreview={() => previewPhotos(paths, index)} />
  )
  return (
    <div className={styles.photos}>
      {recent.length > 0 && (
        <>
          <h2 className={styles.heading}>{S.current.recentlyUsedImages}</h2>
          <div className={styles.recent}>{recent.map(tile(recent))}</div>
        </>
      )}
      <div className={`${styles.grid} ${isEmpty ? styles.empty : ''}`}>
        <button type="button" className={styles.source} onClick={onCamera}>
          <PictureIcon name="icon_camera" size={32} />
          {S.current.camera}
        </button>
        <button type="button" className={styles.source} onClick={onGallery}>
          <PictureIcon name="icon_album" size={32} />
          {S.current.album}
        </button>
        {isReading && (
          <span className={styles.source}>
            <Spinner size={24} />
          </span>
        )}
        {(isPainted ? photos : photos.slice(0, firstDrawing)).map(tile(photos))}
      </div>
    </div>
  )
})
