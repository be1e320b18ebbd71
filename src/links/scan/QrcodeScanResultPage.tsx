/*
 * Shows either the text of a code or the photo in which none was found, depending on which key the
 * scan has. There are two ways out: the app bar also closes the scanner below, while the buttons
 * in the content close just this page and so return to scanning.
 */
import { observer } from 'mobx-react-lite'
import { showCopiedSuccessToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { clipboard } from '../../platform/clipboard/clipboard'
import { qrCodeScanPage } from '../../routes/pages'
import { PhotoFilePreview } from '../../ui/media/PhotoFilePreview'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CustomButton } from '../../ui/widgets/CustomButton'
import type { UnrecognizedScan } from '../pages'
import styles from './QrcodeScanResultPage.module.css'

/** Shows a scan that the app can't handle. The app bar's back button also closes the scanner. */
export const QrcodeScanResultPage = observer(function QrcodeScanResultPage(scanned: UnrecognizedScan) {
  // The scanner is closed by its page and not by a pop, since it lies below this page. The pop
  // then removes this page itself.
  const leave = () => {
    qrCodeScanPage.close()
    navigator.pop()
  }
  return (
    <div className={styles.page}>
      {'photo' in scanned && (
        <div className={styles.photo}>
          <PhotoFilePreview photo={scanned.photo} />
        </div>
      )}
      <ComAppBar title={S.current.scanResults} onPop={leave} />
      {'text' in scanned ? <ScannedText text={scanned.text} /> : <NoCodeFound />}
    </div>
  )
})

function ScannedText({ text }: { text: string }) {
  // Empty text is not written to the clipboard. The page closes whether or not the copy succeeds,
  // but the toast appears only after a successful one.
  const copy = async () => {
    const isCopied = text !== '' && (await clipboard.write(text))
    navigator.pop()
    if (isCopied) showCopiedSuccessToast(S.current.copied)
  }
  return (
    <div className={styles.text}>
      <small>{S.current.theFollowingContentHasBeenScanned}</small>
      <p>{text}</p>
      <CustomButton type="primary" className={styles.copy} onPressed={() => void copy()}>
        {S.current.copy}
      </CustomButton>
    </div>
  )
}

function NoCodeFound() {
  // A plain pop leaves the scanner open, so the camera can continue.
  return (
    <div className={styles.failure}>
      <h2>{S.current.qrCodeNotRecognized}</h2>
      <button type="button" onClick={() => navigator.pop()}>
        {S.current.tapTheScreenToContinueScanning}
      </button>
    </div>
  )
}
