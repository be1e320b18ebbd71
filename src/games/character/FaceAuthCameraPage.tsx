import { observer } from 'mobx-react-lite'
import { type RefObject, useEffect, useRef, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { FaceDetector } from '../../platform/faces/FaceDetector'
import type { Camera } from '../../platform/media/Camera'
import { photos } from '../../platform/media/photos'
import { withTimeout } from '../../platform/withTimeout'
import { designWidth } from '../../ui/look/scaledLength'
import { useCamera } from '../../ui/media/camera/useCamera'
import { PhotoFilePreview } from '../../ui/media/PhotoFilePreview'
import { importedPhotos } from '../../ui/media/picker/importedPhotos'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { Spinner } from '../../ui/widgets/Spinner'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './FaceAuthCameraPage.module.css'
import { isFaceAlignedWithGuide } from './isFaceAlignedWithGuide'

const headOutlinePath =
  'M54.2 263.1L52.6 260.9C39.3 245.5 30.3 226.9 26.5 207C20 204.8 10.5 197.3 4.8 172.5C1.5 157.9 1.8 148.7 5.9 143.5C7.3 141.8 9.1 140.5 11.1 139.8C3.4 87.9 20.5 55.2 36.7 36.8C47.6 24 61.4 14.1 77 7.7C86.6 4.7 96.7 3.1 106.8 3H121.2C131.3 3.1 141.3 4.8 151.1 7.8C166.6 14.1 180.4 24 191.4 36.6C207.6 55.1 224.8 87.7 216.9 139.6C219 140.3 220.8 141.6 222.2 143.3C226.3 148.5 226.6 157.7 223.2 172.3C217.5 197 208.1 204.6 201.6 206.7C197.9 226.4 189.1 244.7 176.2 260L174.5 262.6C154.9 282.8 134.5 293 114 293H111.6C85.1 291.9 64.3 273.8 54.2 263.1Z'
/** Size and position of the head's outline on a screen that is `designWidth` wide. */
const [guideWidth, guideHeight, guideOffsetY] = [289.9, 348, 48]
/** Minimum time between two face detections, in ms. */
const detectionInterval = 100
/** If a detection takes longer than this, the phone is too slow, and the user may take any photo. */
const maxDetectionMs = 1500
/** Timeout for downloading the face detector, which has several megabytes. Without it, the user may take any photo. */
const faceDetectorTimeout = 5000

type FramingStatus = 'waiting' | 'framed' | 'unframed'

/** Takes a portrait once the face is inside the outline. Closes with the photo's local path. */
export const FaceAuthCameraPage = observer(function FaceAuthCameraPage() {
  const view = useRef<HTMLVideoElement>(null)
  const [photo, setPhoto] = useState<File>()
  const { camera, isDenied } = useCamera('front', view)
  const activeCamera = photo ? undefined : camera
  const framingStatus = useFramingStatus(view, activeCamera)

  const takePhoto = async () => {
    if (!camera) return
    view.current!.pause()
    try {
      setPhoto(await camera.takePhoto(view.current!))
    } catch (error) {
      console.debug('Error taking picture:', error)
      void view.current?.play()
    }
  }
  const retake = () => {
    setPhoto(undefined)
    void view.current!.play()
  }
  /** Processing the photo takes a moment. Meanwhile, the user may have closed this page or opened another one. */
  const closeWith = async (photo: File) => {
    const page = navigator.top!
    const [path] = await importedPhotos.add([photo])
    if (path) navigator.remove(page, path)
  }
  /** Fallback for when the page has no access to the camera. */
  const choosePhoto = async () => {
    const [chosen] = await photos.pick({ multiple: false })
    if (chosen) await closeWith(chosen)
  }
  return (
    <div className={styles.page}>
      <video ref={view} className={styles.view} data-lens={activeCamera?.lens} autoPlay playsInline muted />
      {photo && <PhotoFilePreview className={styles.photo} photo={photo} />}
      {isDenied && !photo ? (
        <div className={styles.denied}>
          <p>{S.current.weNeedToUseYourCameraToTakePhotos}</p>
          <CustomButton type="primary" padding={[12, 28]} onPressed={() => void choosePhoto()}>
            {S.current.uploadImage}
          </CustomButton>
        </div>
      ) : (
        <svg className={styles.guide} viewBox="0 0 228 296" preserveAspectRatio="none" aria-hidden>
          <path d={headOutlinePath} />
        </svg>
      )}
      <TapHigh className={styles.close} onTap={() => navigator.pop()} aria-label={S.current.close}>
        <SvgIcon name="ic_mine_close" size={24} />
      </TapHigh>
      {!camera && !isDenied && !photo && <Spinner size={32} />}
      {!isDenied && (
        <p className={styles.hint} data-wrong={framingStatus === 'unframed' || undefined} role="status">
          {framingStatus === 'unframed'
            ? S.current.faceAuthenticationFailed
            : S.current.pleaseTakeAPortraitPhotoFacingTheCamera}
        </p>
      )}
      <footer className={styles.tools}>
        {photo ? (
          <>
            <TapHigh onTap={retake} aria-label={S.current.retry}>
              <SvgIcon name="game_face_reset" size={56} />
            </TapHigh>
            <TapHigh
              className={styles.confirm}
              onTap={() => void closeWith(photo)}
              aria-label={S.current.confirm}
            >
              <svg viewBox="0 0 24 24" aria-hidden>
                <path d="M5 12.5l4.5 4.5L19 7.5" />
              </svg>
            </TapHigh>
          </>
        ) : (
          activeCamera && (
            <button
              type="button"
              className={styles.shutter}
              aria-label={S.current.takePhoto}
              disabled={framingStatus !== 'framed'}
              onClick={() => void takePhoto()}
            />
          )
        )}
      </footer>
    </div>
  )
})

/** Keeps checking if the face is inside the outline, with one detection at a time. */
function useFramingStatus(
  view: RefObject<HTMLVideoElement | null>,
  camera: Camera | undefined,
): FramingStatus {
  const [framingStatus, setFramingStatus] = useState<FramingStatus>('waiting')
  useEffect(() => {
    if (!camera) return
    let isActive = true
    const detectRepeatedly = async () => {
      let detector = await withTimeout(faceDetectorTimeout, loadFaceDetector())
      for (let detectionCount = 0, detectionMs = 0; isActive; ) {
        // Pause for as long as the last detection took, to leave half of the time to the rest of the page.
        await new Promise((resolve) => setTimeout(resolve, Math.max(detectionInterval, detectionMs)))
        const video = view.current
        if (!isActive || !video?.videoWidth) continue
        const start = performance.now()
        const isFramed = detector ? await detectFramedFace(detector, video, camera) : true
        detectionMs = performance.now() - start
        detectionCount++
        // Ignore the first two, because the first detection takes much longer than the others.
        if (detectionCount > 2 && detectionMs > maxDetectionMs) detector = undefined
        if (isActive) setFramingStatus(isFramed ? 'framed' : 'unframed')
      }
    }
    void detectRepeatedly()
    return () => {
      isActive = false
    }
  }, [view, camera])
  return framingStatus
}

let faceDetectorPromise: Promise<FaceDetector | undefined> | undefined

/** Resolves to undefined if face detection doesn't work on this device. */
function loadFaceDetector(): Promise<FaceDetector | undefined> {
  faceDetectorPromise ??= FaceDetector.open().catch((error) => {
    console.warn('Face detection is unavailable:', error)
    faceDetectorPromise = undefined
    return undefined
  })
  return faceDetectorPromise
}

async function detectFramedFace(
  detector: FaceDetector,
  video: HTMLVideoElement,
  camera: Camera,
): Promise<boolean> {
  const screen = { width: video.clientWidth, height: video.clientHeight }
  const scale = screen.width / designWidth
  const guide = {
    x: screen.width / 2,
    y: screen.height / 2 - guideOffsetY * scale,
    width: guideWidth * scale,
    height: guideHeight * scale,
  }
  try {
    const face = await detector.detectFace(video)
    const frame = { width: video.videoWidth, height: video.videoHeight }
    return face !== undefined && isFaceAlignedWithGuide(face, frame, screen, guide, camera.lens !== 'rear')
  } catch (error) {
    console.debug('Error detecting faces:', error)
    return false
  }
}
