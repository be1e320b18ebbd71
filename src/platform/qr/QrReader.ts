import { limitConcurrency } from '../media/limitConcurrency'
import type { Thoroughness } from './readerWorker'

/** The browser's native detector. Not every browser has one, and the DOM types don't include it. */
interface BarcodeDetector {
  detect(image: ImageBitmapSource): Promise<{ rawValue: string }[]>
}
interface BarcodeDetectorClass {
  new (options: { formats: string[] }): BarcodeDetector
  getSupportedFormats(): Promise<string[]>
}

/** Reads QR codes off the main thread: natively where possible, otherwise in a worker. Call `close` when done. */
export class QrReader {
  private readonly nativeDetector = createNativeDetector()
  private hasNativeFailed = false
  private worker: Worker | undefined
  private readonly runOneAtATime = limitConcurrency(1)

  /** Loads the worker, if one is needed, while the user is still pointing the camera. */
  async preload(): Promise<void> {
    if (!(await this.nativeDetector)) this.worker ??= startWorker()
  }

  /** Scans the current camera frame, fast but not thoroughly: call it again for the next frame. */
  async scanFrame(video: HTMLVideoElement): Promise<string | undefined> {
    const detector = await this.nativeDetector
    if (!detector || this.hasNativeFailed) {
      // No frame is available while the camera is being switched.
      const image = await createImageBitmap(video).catch(() => undefined)
      return image && this.scanInWorker(image, 'glance')
    }
    try {
      return (await detector.detect(video)).find(({ rawValue }) => rawValue)?.rawValue
    } catch {
      // On Android, the native detector relies on a system service that may be missing.
      this.hasNativeFailed = true
      return undefined
    }
  }

  /** Scans a photo thoroughly. Rejects if the browser can't decode it. */
  async scanPhoto(photo: Blob): Promise<string | undefined> {
    return this.scanInWorker(await createImageBitmap(photo), 'thorough')
  }

  close(): void {
    this.worker?.terminate()
    this.worker = undefined
  }

  private scanInWorker(image: ImageBitmap, thoroughness: Thoroughness): Promise<string | undefined> {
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
          worker.postMessage({ picture: image, thoroughness }, [image])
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
