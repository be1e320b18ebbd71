export interface Point {
  x: number
  y: number
}

export interface Rect extends Point {
  width: number
  height: number
}

/** The place of a picture that is shown whole in the middle of its page. Without a size it takes the page. */
export function fitWithin(page: Rect, width: number, height: number): Rect {
  if (!width || !height) return page
  const scale = Math.min(page.width / width, page.height / height)
  const size = { width: width * scale, height: height * scale }
  return { ...size, x: (page.width - size.width) / 2, y: (page.height - size.height) / 2 }
}

/** The nearest shift at which an enlarged picture leaves no room free that it could fill. */
export function clampOffset(shift: Point, scale: number, picture: Rect, page: Rect): Point {
  const hold = (shift: number, start: number, length: number, room: number) => {
    if (length * scale <= room) return (room - length * scale) / 2 - start * scale
    return Math.min(-start * scale, Math.max(room - (start + length) * scale, shift))
  }
  return {
    x: hold(shift.x, picture.x, picture.width, page.width),
    y: hold(shift.y, picture.y, picture.height, page.height),
  }
}
