/*
 * Shows the camera image with a viewfinder, or an explanation when access to the camera is denied.
 * useCameraFrames drives the loop: it passes video frames to a QrCodeScanner, which lives as long
 * as the page and also handles photos from the album. Detection and navigation after a code happen
 * there, not in this component.
 */
import { observer } from 'mobx-react-lite'
import { useCallback, useEffect, useRef, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { vibration } from '../../platform/vibration/vibration'
import { ownQrCodePage } from '../../routes/pages'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { RoundIconButton } from '../../ui/widgets/RoundIconButton'
import styles from './QRCodeScanPage.module.css'
import { QrCodeScanner } from './QrCodeScanner'
import { useCameraFrames } from './useCameraFrames'

/** Scans QR codes with the camera. The frame is only a guide: codes are detected anywhere in the image. */
export const QRCodeScanPage = observer(function QRCodeScanPage({
  isFromContacts,
}: {
  isFromContacts: boolean
}) {
  // The initializer runs on the first render, so later renders keep the same scanner with its busy
  // flag and last code. A later change of isFromContacts would not reach it.
  const [scanner] = useState(() => new QrCodeScanner(isFromContacts))
  useEffect(() => {
    scanner.preload()
    return () => scanner.close()
  }, [scanner])

  const view = useRef<HTMLVideoElement>(null)
  // Must keep its identity between renders: it is a dependency of the effect in useCameraFrames,
  // and a new function would stop the camera and open it again.
  const handleFrame = useCallback((video: HTMLVideoElement) => scanner.followCodeInFrame(video), [scanner])
  const { isPermissionDenied } = useCameraFrames(view, handleFrame)

  const leave = () => {
    vibration.vibrate(10)
    navigator.pop()
  }
  // Muted and inline, because mobile browsers may otherwise refuse to autoplay the video or may
  // show it in full screen.
  return (
    <div className={styles.page}>
      <video ref={view} className={styles.view} autoPlay playsInline muted />
      {isPermissionDenied ? (
        <p className={styles.denied}>
          {
            S.current
              .toAllowYouToSendImagesForRecognitionInteractionOrSettingYourAvatarPleaseAllowZorviToAccessYourCamera
          }
        </p>
      ) : (
        <ViewfinderFrame />
      )}
      <ComAppBar title={S.current.scanQrCode} titleFontSize={18} onPop={leave} />
      <footer className={styles.actions}>
        <RoundIconButton icon="icon_qr" label={S.current.myQrCode} onTap={openOwnQrCode} />
        <RoundIconButton
          icon="icon_album"
          label={S.current.album}
          onTap={() => void scanner.pickFromAlbum()}
        />
      </footer>
    </div>
  )
})

function ViewfinderFrame() {
  // One path draws the top left corner, and the index turns it by 0, 90, 180 or 270 degrees, so
  // the order of the names has to stay clockwise.
  return (
    <div className={styles.window}>
      <i className={styles.line} />
      {['top left', 'top right', 'bottom right', 'bottom left'].map((corner, index) => (
        <svg key={corner} viewBox="0 0 22 22" style={{ rotate: `${index * 90}deg` }} aria-hidden>
          <path d="M22 0H12Q0 0 0 12V22" />
        </svg>
      ))}
    </div>
  )
}

/** The scanner and the user's own QR code link to each other. Goes back instead of opening the same page twice. */
function openOwnQrCode(): void {
  // at(-2) is the page directly below the scanner. If there is none, it is undefined and the QR
  // code page opens.
  if (navigator.stack.at(-2)?.name === ownQrCodePage.name) navigator.pop()
  else void ownQrCodePage.open()
}
