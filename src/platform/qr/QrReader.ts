import { takingTurns } from '../media/takingTurns'
import type { Thoroughness } from './readerWorker'

/** The browser's own reader, which not every browser has, and which the types of the DOM don't know. */
interface BarcodeDetector {
  detect(picture: ImageBitmapSource): Promise<{ rawValue: string }[]>
}
interface BarcodeDetectorClass {
  new (options: { formats: string[] }): BarcodeDetector
  getSupportedFormats(): Promise<string[]>
}

/** Reads QR codes, apart from the page, which stays smooth meanwhile. Close it when no more are wanted. */
export class QrReader {
  private readonly own = ownDetector()
  private hasOwnFailed = false
  private worker: Worker | undefined
  private readonly inTurn = takingTurns(1)

  /** Fetches its code, while the user still points the camera. */
  async preload(): Promise<void> {
    if (!(await this.own)) this.worker ??= startWorker()
  }

  /** In what a camera shows now: the next look may see what this one misses. */
  async glance(view: HTMLVideoElement): Promise<string | undefined> {
    const own = await this.own
    if (!own || this.hasOwnFailed) {
      // There is none between two streams.
      const picture = await createImageBitmap(view).catch(() => undefined)
      return picture && this.search(picture, 'glance')
    }
    try {
      return (await own.detect(view)).find(({ rawValue }) => rawValue)?.rawValue
    } catch {
      // On Android it is a service of the phone, which may be missing.
      this.hasOwnFailed = true
      return undefined
    }
  }

  /** In a photo, which is looked at but once. Rejects when it is no picture that this phone can show. */
  async examine(photo: Blob): Promise<string | undefined> {
    return this.search(await createImageBitmap(photo), 'thorough')
  }

  close(): void {
    this.worker?.terminate()
    this.worker = undefined
  }

  private search(picture: ImageBitmap, thoroughness: Thoroughness): Promise<string | undefined> {
    return this.inTurn(
      () =>
        new Promise((resolve) => {
          this.worker ??= startWorker()
          const { worker } = this
          worker.onmessage = ({ data }: MessageEvent<string | undefined>) => resolve(data)
          worker.onerror = () => {
            this.close()
            resolve(undefined)
          }
          worker.postMessage({ picture, thoroughness }, [picture])
        }),
    )
  }
}

const startWorker = () => new Worker(new URL('./readerWorker.ts', import.meta.url), { type: 'module' })

async function ownDetector(): Promise<BarcodeDetector | undefined> {
  const { BarcodeDetector } = globalThis as { BarcodeDetector?: BarcodeDetectorClass }
  const formats = await BarcodeDetector?.getSupportedFormats().catch((): string[] => [])
  return formats?.includes('qr_code') ? new BarcodeDetector!({ formats: ['qr_code'] }) : undefined
}
