import type { Human } from '@vladmandic/human'

export interface Face {
  /** In the picture's own pixels. */
  left: number
  top: number
  width: number
  height: number
  /** In degrees: 0 looks straight into the camera. */
  yaw?: number
  roll?: number
}

/** Finds faces on this phone; no picture leaves it. Its code and what it has learnt come with the first one. */
export class FaceFinder {
  private constructor(private readonly human: Human) {}

  /** Rejects where it can't be had. */
  static async open(): Promise<FaceFinder> {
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
    return new FaceFinder(human)
  }

  /** The largest one in what a video shows now. */
  async find(view: HTMLVideoElement): Promise<Face | undefined> {
    const { face } = await this.human.detect(view)
    const [found] = face
    if (!found) return undefined
    const [left, top, width, height] = found.box
    const { yaw, roll } = found.rotation?.angle ?? {}
    const degrees = (angle: number) => (angle * 180) / Math.PI
    return {
      ...{ left, top, width, height },
      ...(yaw !== undefined && { yaw: degrees(yaw) }),
      ...(roll !== undefined && { roll: degrees(roll) }),
    }
  }
}
