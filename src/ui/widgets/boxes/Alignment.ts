/** x and y, from -1 (left, top) to 1 (right, bottom). */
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

export function placeItemsValue(alignment: Alignment): string {
  const [x, y] = alignmentPoints[alignment]
  const words = ['start', 'center', 'end']
  return `${words[y + 1]} ${words[x + 1]}`
}

/** Direction of a CSS gradient, such as "to bottom right". */
export function gradientDirection(begin: Alignment, end: Alignment): string {
  const [x, y] = [0, 1].map((axis) =>
    Math.sign(alignmentPoints[end][axis]! - alignmentPoints[begin][axis]!),
  ) as [number, number]
  return `to ${['top', '', 'bottom'][y + 1]} ${['left', '', 'right'][x + 1]}`
}
