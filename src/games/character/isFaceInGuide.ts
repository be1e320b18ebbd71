import type { Face } from '../../platform/faces/FaceFinder'

interface Size {
  width: number
  height: number
}
export interface FaceGuide extends Size {
  /** Of its middle. */
  x: number
  y: number
}

const maxAngle = { yaw: 20, roll: 20 }

/**
 * Whether a face is where the guide wants it, of a fitting size and turned to the camera. The picture covers the
 * screen; that of a front camera is mirrored there.
 */
export function isFaceInGuide(
  face: Face,
  frame: Size,
  screen: Size,
  guide: FaceGuide,
  isMirrored: boolean,
): boolean {
  const scale = Math.max(screen.width / frame.width, screen.height / frame.height)
  const middle = (face.left + face.width / 2 - frame.width / 2) * scale
  const x = screen.width / 2 + (isMirrored ? -middle : middle)
  const y = screen.height / 2 + (face.top + face.height / 2 - frame.height / 2) * scale
  const width = face.width * scale
  const isCentred =
    Math.abs(x - guide.x) <= 0.35 * guide.width && Math.abs(y - guide.y) <= 0.35 * guide.height
  const isOfSize = width >= 0.4 * guide.width && width <= 1.4 * guide.width
  return (
    isCentred &&
    isOfSize &&
    Math.abs(face.yaw ?? 0) <= maxAngle.yaw &&
    Math.abs(face.roll ?? 0) <= maxAngle.roll
  )
}
