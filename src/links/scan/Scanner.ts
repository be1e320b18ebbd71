import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showFailToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { isHeif } from '../../platform/media/heif'
import { photos } from '../../platform/media/photos'
import { uprightPhoto } from '../../platform/media/uprightPhoto'
import { QrReader } from '../../platform/qr/QrReader'
import { vibration } from '../../platform/vibration/vibration'
import { qrCodeScanPage } from '../../routes/pages'
import { qrcodeScanResultPage } from '../pages'
import { followScan } from './followScan'

/** Back from where a code has led, the camera still sees it: that soon, in milliseconds, nobody means it again. */
const pause = 2000

/** Takes one code at a time, from the camera or from a photo, and goes where it leads. */
export class Scanner {
  private readonly reader = new QrReader()
  private isBusy = false
  /** The last code that led somewhere, and when the camera looked again for the first time. */
  private latest: { text: string; time?: number } = { text: '' }

  constructor(private readonly isFromContacts: boolean) {}

  open(): void {
    void this.reader.preload()
  }

  /** Looks once at what the camera shows; resolves when the next look is due. */
  async glance(view: HTMLVideoElement): Promise<void> {
    if (this.isBusy) return
    this.latest.time ??= performance.now()
    const text = await this.reader.glance(view)
    const isOld = text === this.latest.text && performance.now() - this.latest.time < pause
    const isCovered = navigator.top?.name !== qrCodeScanPage.name
    if (text && !isOld && !isCovered && !this.isBusy) await this.occupied(() => this.follow(text))
  }

  async pickFromAlbum(): Promise<void> {
    if (!this.isBusy) await this.occupied(() => this.followPhoto())
  }

  close(): void {
    this.reader.close()
  }

  private async followPhoto(): Promise<void> {
    const page = navigator.top!
    let [photo] = await photos.pick({ several: false })
    if (!photo) return
    try {
      // What reads these has to come first: whoever tires of waiting may have left, or begun anew.
      if (await isHeif(photo)) photo = (await LoadingUtil.during(uprightPhoto(photo))) ?? photo
      if (!navigator.stack.includes(page)) return
      const text = await this.reader.examine(photo)
      if (text) return await this.follow(text)
    } catch {
      return showFailToast(S.current.qrCodeNotRecognized)
    }
    vibration.vibrate(40)
    await qrcodeScanResultPage.open({ photo })
  }

  private async follow(text: string): Promise<void> {
    vibration.vibrate(40)
    await followScan(text, this.isFromContacts)
    this.latest = { text }
  }

  private async occupied(work: () => Promise<void>): Promise<void> {
    this.isBusy = true
    try {
      await work()
    } finally {
      this.isBusy = false
    }
  }
}
