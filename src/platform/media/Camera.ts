import { makeObservable, observable, runInAction } from 'mobx'

export type Lens = 'front' | 'rear' | 'external'

/** "flash" only fires for the photo, "torch" stays on. */
export type Flash = 'off' | 'auto' | 'flash' | 'torch'

const facingModes = { front: 'user', rear: 'environment' } as const

/**
 * Opens just the video stream, which is faster than opening a `Camera`. Prompts for permission the first time, and
 * rejects if it is denied or there is no camera. Stop the tracks when done, or the camera stays on.
 */
export const openCameraStream = (
  lens: 'front' | 'rear',
  width: number,
  height: number,
): Promise<MediaStream> =>
  navigator.mediaDevices.getUserMedia({
    video: { facingMode: facingModes[lens], width: { ideal: width }, height: { ideal: height } },
  })

/** An open camera. Call `close` when done, or the camera stays on. */
export class Camera {
  flash: Flash = 'off'

  private constructor(
    readonly stream: MediaStream,
    /** Flash modes that the camera supports for photos. */
    private readonly flashModes: readonly Flash[],
    private readonly hasTorch: boolean,
    private readonly imageCapture: ImageCapture | undefined,
  ) {
    makeObservable(this, { flash: observable })
  }

  get availableFlashModes(): readonly Flash[] {
    return [...new Set<Flash>(['off', ...this.flashModes, ...(this.hasTorch ? (['torch'] as const) : [])])]
  }

  /** Rejects like `openCameraStream`. */
  static async open(lens: 'front' | 'rear'): Promise<Camera> {
    const stream = await openCameraStream(lens, 3840, 2160)
    const track = stream.getVideoTracks()[0]!
    const capture = 'ImageCapture' in globalThis ? new ImageCapture(track) : undefined
    const capabilities = await capture?.getPhotoCapabilities().catch(() => undefined)
    const { torch = false } = track.getCapabilities() as { torch?: boolean }
    return new Camera(stream, capabilities?.fillLightMode ?? [], torch, capture)
  }

  get lens(): Lens {
    const { facingMode } = this.stream.getVideoTracks()[0]!.getSettings()
    return facingMode === 'user' ? 'front' : facingMode === 'environment' ? 'rear' : 'external'
  }

  async setFlash(flash: Flash): Promise<void> {
    const isTorch = flash === 'torch'
    const wasTorch = this.flash === 'torch'
    if (isTorch !== wasTorch) {
      // Supported by Chromium, but missing in the DOM types.
      const constraint = { torch: isTorch } as MediaTrackConstraintSet
      await this.stream.getVideoTracks()[0]!.applyConstraints({ advanced: [constraint] })
    }
    runInAction(() => {
      this.flash = flash
    })
  }

  /** `video` has to show the stream. Its current frame becomes the photo if `ImageCapture` is missing or fails. */
  async takePhoto(video: HTMLVideoElement): Promise<File> {
    const { flash, flashModes } = this
    const options = flash !== 'torch' && flashModes.includes(flash) ? { fillLightMode: flash } : {}
    const photo =
      (await this.imageCapture?.takePhoto(options).catch(() => undefined)) ?? (await captureFrame(video))
    return new File([photo], `IMG_${Date.now()}.jpg`, { type: photo.type })
  }

  close(): void {
    for (const track of this.stream.getTracks()) track.stop()
  }
}

function captureFrame(video: HTMLVideoElement): Promise<Blob> {
  const canvas = new OffscreenCanvas(video.videoWidth, video.videoHeight)
  canvas.getContext('2d')!.drawImage(video, 0, 0)
  return canvas.convertToBlob({ type: 'image/jpeg', quality: 0.95 })
}
