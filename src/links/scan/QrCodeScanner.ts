import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showFailToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { isHeif } from '../../platform/media/heif'
import { normalizePhoto } from '../../platform/media/normalizePhoto'
import { photos } from '../../platform/media/photos'
import { QrReader } from '../../platform/qr/QrReader'
import { vibration } from '../../platform/vibration/vibration'
import { qrCodeScanPage } from '../../routes/pages'
import { unrecognizedScanPage } from '../pages'
import { followScannedCode } from './followScannedCode'

/** When the user returns from a code, the camera still sees it. Ignores the same code for this long, in ms. */
const sameCodeDelay = 2000

/** Handles one QR code at a time, from the camera or from a photo. */
export class QrCodeScanner {
  private readonly reader = new QrReader()
  private isBusy = false
  /** The last code, and when the camera started to scan again after it. */
  private lastFollowedCode: { text: string; time?: number } = { text: '' }

  constructor(private readonly isFromContacts: boolean) {}

  preload(): void {
    void this.reader.preload()
  }

  /** Scans one frame of the camera. Resolves when the next one can be scanned. */
  async followCodeInFrame(view: HTMLVideoElement): Promise<void> {
    if (this.isBusy) return
    this.lastFollowedCode.time ??= performance.now()
    const text = await this.reader.scanFrame(view)
    const wasJustFollowed =
      text === this.lastFollowedCode.text && performance.now() - this.lastFollowedCode.time < sameCodeDelay
    const isCovered = navigator.top?.name !== qrCodeScanPage.name
    if (text && !wasJustFollowed && !isCovered) await this.runExclusively(() => this.followCode(text))
  }

  async pickFromAlbum(): Promise<void> {
    await this.runExclusively(() => this.scanPhoto())
  }

  close(): void {
    this.reader.close()
  }

  private async scanPhoto(): Promise<void> {
    const page = navigator.top!
    let [photo] = await photos.pick({ multiple: false })
    if (!photo) return
    try {
      // Loading the HEIF decoder takes a while. The user may have left or started again by then.
      if (await isHeif(photo)) photo = (await LoadingUtil.showWhile(normalizePhoto(photo))) ?? photo
      if (!navigator.stack.includes(page)) return
      const text = await this.reader.scanPhoto(photo)
      if (text) return await this.followCode(text)
    } catch {
      return showFailToast(S.current.qrCodeNotRecognized)
    }
    vibration.vibrate(40)
    await unrecognizedScanPage.open({ photo })
  }

  private async followCode(text: string): Promise<void> {
    vibration.vibrate(40)
    await followScannedCode(text, this.isFromContacts)
    this.lastFollowedCode = { text }
  }

  /** Does nothing while another code is being handled. */
  private async runExclusively(work: () => Promise<void>): Promise<void> {
    if (this.isBusy) return
    this.isBusy = true
    try {
      await work()
    } finally {
      this.isBusy = false
    }
  }
}
