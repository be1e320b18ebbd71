import { limitConcurrency } from '../media/limitConcurrency'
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
  private readonly nativeDetector = createNativeDetector()
  private hasNativeFailed = false
  private worker: Worker | undefined
  private readonly runOneAtATime = limitConcurrency(1)

  /** Fetches its code, while the user still points the camera. */
  async preload(): Promise<void> {
    if (!(await this.nativeDetector)) this.worker ??= startWorker()
  }

  /** In what a camera shows now: the next look may see what this one misses. */
  async scanFrame(view: HTMLVideoElement): Promise<string | undefined> {
    const own = await this.nativeDetector
    if (!own || this.hasNativeFailed) {
      // There is none between two streams.
      const picture = await createImageBitmap(view).catch(() => undefined)
      return picture && this.scanInWorker(picture, 'glance')
    }
    try {
      return (await own.detect(view)).find(({ rawValue }) => rawValue)?.rawValue
    } catch {
      // On Android it is a service of the phone, which may be missing.
      this.hasNativeFailed = true
      return undefined
    }
  }

  /** In a photo, which is looked at but once. Rejects when it is no picture that this phone can show. */
  async scanPhoto(photo: Blob): Promise<string | undefined> {
    return this.scanInWorker(await createImageBitmap(photo), 'thorough')
  }

  close(): void {
    this.worker?.terminate()
    this.worker = undefined
  }

  private scanInWorker(picture: ImageBitmap, thoroughness: Thoroughness): Promise<string | undefined> {
    return this.runOneAtATime(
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

async function createNativeDetector(): Promise<BarcodeDetector | undefined> {
  const { BarcodeDetector } = globalThis as { BarcodeDetector?: BarcodeDetectorClass }
  const formats = await BarcodeDetector?.getSupportedFormats().catch((): string[] => [])
  return formats?.includes('qr_code') ? new BarcodeDetector!({ formats: ['qr_code'] }) : undefined
}
