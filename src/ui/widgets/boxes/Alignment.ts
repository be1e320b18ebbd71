/** A point of a box, from -1 at its left and its top to 1 at its right and its bottom. */
const alignmentPoints = {
  topLeft: [-1, -1],
  topCenter: [0, -1],
  topRight: [1, -1],
  centerLeft: [-1, 0],
  center: [0, 0],
  centerRight: [1, 0],
  bottomLeft: [-1, 1],
  bottomCenter: [0, 1],
  bottomRight: [1, 1],
} as const

export type Alignment = keyof typeof alignmentPoints

/** As CSS places the one child of a grid. */
export function placeItems(alignment: Alignment): string {
  const [x, y] = alignmentPoints[alignment]
  const words = ['start', 'center', 'end']
  return `${words[y + 1]} ${words[x + 1]}`
}

/** As CSS says where a gradient runs. */
export function gradientDirection(begin: Alignment, end: Alignment): string {
  const [x, y] = [0, 1].map((axis) =>
    Math.sign(alignmentPoints[end][axis]! - alignmentPoints[begin][axis]!),
  ) as [number, number]
  return `to ${['top', '', 'bottom'][y + 1]} ${['left', '', 'right'][x + 1]}`
}
