const startOfImage = 0xffd8
const startOfScan = 0xffda
/** Marker of EXIF and XMP metadata. */
export const app1Marker = 0xffe1

/** Part of a JPEG's header, such as metadata or a color profile. */
export interface JpegSegment {
  marker: number
  /** Offsets in the file. */
  start: number
  end: number
  /** Without the marker and the length. */
  content: DataView
}

/** Lists the segments before the image data of a JPEG. Incomplete if the file is damaged, empty for other files. */
export async function readJpegSegments(file: Blob): Promise<JpegSegment[]> {
  const header = new DataView(await file.slice(0, 256 * 1024).arrayBuffer())
  const segments: JpegSegment[] = []
  if (header.byteLength < 2 || header.getUint16(0) !== startOfImage) return segments
  let start = 2
  while (start + 4 <= header.byteLength) {
    const marker = header.getUint16(start)
    const length = header.getUint16(start + 2)
    if (marker === startOfScan) break
    if (marker <= 0xff00 || marker === 0xffff || length < 2) {
      // Skip padding and stray bytes between segments, as browsers do.
      start++
      continue
    }
    const end = start + 2 + length
    const content = new DataView(header.buffer, start + 4, Math.min(end, header.byteLength) - start - 4)
    segments.push({ marker, start, end, content })
    start = end
  }
  return segments
}
