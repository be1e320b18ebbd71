export interface Point {
  x: number
  y: number
}

export interface Rect extends Point {
  width: number
  height: number
}

/** Centers an image on the page at the largest size that fits. If its size is unknown, it fills the page. */
export function fitWithin(page: Rect, width: number, height: number): Rect {
  if (!width || !height) return page
  const scale = Math.min(page.width / width, page.height / height)
  const size = { width: width * scale, height: height * scale }
  return { ...size, x: (page.width - size.width) / 2, y: (page.height - size.height) / 2 }
}

/** Limits the offset of a zoomed image, so that it leaves no part of the page empty that it could cover. */
export function clampOffset(offset: Point, scale: number, image: Rect, page: Rect): Point {
  const clamp = (offset: number, start: number, length: number, pageLength: number) => {
    const fitsPage = length * scale <= pageLength
    if (fitsPage) return (pageLength - length * scale) / 2 - start * scale
    return Math.min(-start * scale, Math.max(pageLength - (start + length) * scale, offset))
  }
  return {
    x: clamp(offset.x, image.x, image.width, page.width),
    y: clamp(offset.y, image.y, image.height, page.height),
  }
}
