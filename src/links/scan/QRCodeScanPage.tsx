import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { showInfoToast } from '../../core/feedback/toastUtil'
import { S } from '../../l10n/S'
import { Camera } from '../../platform/media/Camera'
import { photos } from '../../platform/media/photos'
import { vibration } from '../../platform/vibration/vibration'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import { codeIn } from './codeIn'
import { followScan } from './followScan'
import styles from './QRCodeScanPage.module.css'

/** How often the camera's picture is looked at. */
const interval = 250

/** Looks for a code in what the camera sees. */
export const QRCodeScanPage = observer(function QRCodeScanPage({
  isFromContacts,
}: {
  isFromContacts: boolean
}) {
  const view = useRef<HTMLVideoElement>(null)
  const [isRefused, setRefused] = useState(false)
  /** One code at a time; while it is followed, the camera goes on. */
  const isFollowing = useRef(false)

  const follow = async (text: string) => {
    if (isFollowing.current) return
    isFollowing.current = true
    vibration.vibrate(40)
    await followScan(text, isFromContacts)
    isFollowing.current = false
  }
  const latestFollow = useRef(follow)
  latestFollow.current = follow

  useEffect(() => {
    const opening = Camera.open('rear')
    let timer: ReturnType<typeof setTimeout>
    const look = async () => {
      const text = isFollowing.current ? undefined : codeIn(view.current)
      if (text) void latestFollow.current(text)
      timer = setTimeout(look, interval)
    }
    opening.then(
      (camera) => {
        if (!view.current) return
        view.current.srcObject = camera.stream
        timer = setTimeout(look, interval)
      },
      () => setRefused(true),
    )
    return () => {
      clearTimeout(timer)
      opening.then((camera) => camera.close()).catch(() => {})
    }
  }, [])

  const pickFromAlbum = async () => {
    const [photo] = await photos.pick({ several: false })
    if (!photo) return
    const picture = await createImageBitmap(photo).catch(() => undefined)
    const text = codeIn(picture)
    picture?.close()
    if (text) await follow(text)
    else showInfoToast(S.current.qrCodeNotRecognized)
  }
  return (
    <div className={styles.page}>
      {!isRefused && <video ref={view} className={styles.view} autoPlay playsInline muted />}
      <ComAppBar title={S.current.scanQrCode} />
      {isRefused ? (
        <p className={styles.refused}>{S.current.weNeedToUseYourCameraToTakePhotos}</p>
      ) : (
        <div className={styles.window}>
          <i />
        </div>
      )}
      <button type="button" className={styles.album} onClick={() => void pickFromAlbum()}>
        <PictureIcon name="icon_album" size={24} />
        {S.current.album}
      </button>
    </div>
  )
})
