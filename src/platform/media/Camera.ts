import { makeObservable, observable, runInAction } from 'mobx'

export type Lens = 'front' | 'rear' | 'external'

/** "flash" lights up for the photo, "torch" burns all the time. */
export type Flash = 'off' | 'auto' | 'flash' | 'torch'

const facingModes = { front: 'user', rear: 'environment' } as const

/**
 * Only what the lens sees, which comes sooner than a `Camera`. Asks the user for permission the first time; rejects
 * when it is refused, and when there is no camera. Stop its tracks: the camera's lamp burns as long as one runs.
 */
export const openCameraStream = (
  lens: 'front' | 'rear',
  width: number,
  height: number,
): Promise<MediaStream> =>
  navigator.mediaDevices.getUserMedia({
    video: { facingMode: facingModes[lens], width: { ideal: width }, height: { ideal: height } },
  })

/** A camera of this phone that is switched on. Close it: its lamp burns as long as it is open. */
export class Camera {
  flash: Flash = 'off'

  private constructor(
    readonly stream: MediaStream,
    /** What the camera does by itself with each photo. */
    private readonly flashModes: readonly Flash[],
    private readonly hasTorch: boolean,
    private readonly imageCapture: ImageCapture | undefined,
  ) {
    makeObservable(this, { flash: observable })
  }

  get availableFlashModes(): readonly Flash[] {
    return [...new Set<Flash>(['off', ...this.flashModes, ...(this.hasTorch ? (['torch'] as const) : [])])]
  }

  /** Rejects as `openView` does. */
  static async open(lens: 'front' | 'rear'): Promise<Camera> {
    const stream = await openCameraStream(lens, 3840, 2160)
    const track = stream.getVideoTracks()[0]!
    const capture = 'ImageCapture' in globalThis ? new ImageCapture(track) : undefined
    const abilities = await capture?.getPhotoCapabilities().catch(() => undefined)
    const { torch = false } = track.getCapabilities() as { torch?: boolean }
    return new Camera(stream, abilities?.fillLightMode ?? [], torch, capture)
  }

  get lens(): Lens {
    const { facingMode } = this.stream.getVideoTracks()[0]!.getSettings()
    return facingMode === 'user' ? 'front' : facingMode === 'environment' ? 'rear' : 'external'
  }

  async setFlash(flash: Flash): Promise<void> {
    const isTorch = flash === 'torch'
    if (isTorch !== (this.flash === 'torch')) {
      // Chromium knows it, the types of the DOM don't.
      const lamp = { torch: isTorch } as MediaTrackConstraintSet
      await this.stream.getVideoTracks()[0]!.applyConstraints({ advanced: [lamp] })
    }
    runInAction(() => {
      this.flash = flash
    })
  }

  /** `view` shows the stream; it is what gets photographed where the camera itself takes no photos. */
  async takePhoto(view: HTMLVideoElement): Promise<File> {
    const { flash, flashModes } = this
    const options = flash !== 'torch' && flashModes.includes(flash) ? { fillLightMode: flash } : {}
    const photo =
      (await this.imageCapture?.takePhoto(options).catch(() => undefined)) ?? (await captureFrame(view))
    return new File([photo], `IMG_${Date.now()}.jpg`, { type: photo.type })
  }

  close(): void {
    for (const track of this.stream.getTracks()) track.stop()
  }
}

function captureFrame(view: HTMLVideoElement): Promise<Blob> {
  const canvas = new OffscreenCanvas(view.videoWidth, view.videoHeight)
  canvas.getContext('2d')!.drawImage(view, 0, 0)
  return canvas.convertToBlob({ type: 'image/jpeg', quality: 0.95 })
}
