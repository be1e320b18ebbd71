import type { Face } from '../../platform/faces/FaceDetector'

interface Size {
  width: number
  height: number
}
export interface FaceGuide extends Size {
  /** `x` and `y` are the center. */
  x: number
  y: number
}

const maxAngle = { yaw: 20, roll: 20 }

/**
 * Returns whether a face is centered in the guide, has the right size and looks into the camera. The camera image is
 * cropped to cover the screen, and mirrored for a front camera.
 */
export function isFaceAlignedWithGuide(
  face: Face,
  frame: Size,
  screen: Size,
  guide: FaceGuide,
  isMirrored: boolean,
): boolean {
  const scale = Math.max(screen.width / frame.width, screen.height / frame.height)
  const offsetX = (face.left + face.width / 2 - frame.width / 2) * scale
  const x = screen.width / 2 + (isMirrored ? -offsetX : offsetX)
  const y = screen.height / 2 + (face.top + face.height / 2 - frame.height / 2) * scale
  const width = face.width * scale
  const isCentered =
    Math.abs(x - guide.x) <= 0.35 * guide.width && Math.abs(y - guide.y) <= 0.35 * guide.height
  const hasRightSize = width >= 0.4 * guide.width && width <= 1.4 * guide.width
  return (
    isCentered &&
    hasRightSize &&
    Math.abs(face.yaw ?? 0) <= maxAngle.yaw &&
    Math.abs(face.roll ?? 0) <= maxAngle.roll
  )
}
