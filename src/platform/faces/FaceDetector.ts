import type { Human } from '@vladmandic/human'

export interface Face {
  /** In pixels of the image. */
  left: number
  top: number
  width: number
  height: number
  /** In degrees. 0 is straight into the camera. */
  yaw?: number
  roll?: number
}

/** Detects faces on the device, without uploading any image. */
export class FaceDetector {
  private constructor(private readonly human: Human) {}

  /** Downloads the detector and its models. Rejects if that fails. */
  static async open(): Promise<FaceDetector> {
    const { Human } = await import('@vladmandic/human')
    const off = { enabled: false }
    const human = new Human({
      backend: 'webgl',
      modelBasePath: '/assets/faces/',
      debug: false,
      warmup: 'none',
      face: {
        enabled: true,
        detector: { rotation: false, maxDetected: 1, minConfidence: 0.5 },
        mesh: { enabled: true },
        iris: off,
        emotion: off,
        description: off,
        antispoof: off,
        liveness: off,
      },
      body: off,
      hand: off,
      gesture: off,
      object: off,
      segmentation: off,
    })
    await human.load()
    return new FaceDetector(human)
  }

  /** Finds one face in the current frame of a video: the one that the detector is most certain about. */
  async detectFace(video: HTMLVideoElement): Promise<Face | undefined> {
    const { face } = await this.human.detect(video)
    const [detectedFace] = face
    if (!detectedFace) return undefined
    const [left, top, width, height] = detectedFace.box
    const { yaw, roll } = detectedFace.rotation?.angle ?? {}
    const degrees = (angle: number) => (angle * 180) / Math.PI
    return {
      left,
      top,
      width,
      height,
      ...(yaw !== undefined && { yaw: degrees(yaw) }),
      ...(roll !== undefined && { roll: degrees(roll) }),
    }
  }
}
