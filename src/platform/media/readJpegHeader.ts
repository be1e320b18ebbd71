import { app1Marker, readJpegSegments } from './readJpegSegments'

/** Markers within the range of frame markers that don't start a frame. */
const nonFrameMarkers = [0xffc4, 0xffc8, 0xffcc]
const orientationTag = 0x0112
/** "Exif" and "II" in ASCII. */
const exifSignature = 0x45786966
const littleEndianMark = 0x4949

/**
 * Reads the size and the EXIF orientation (1 to 8, where 1 is upright) of a JPEG without decoding it. For other files,
 * the size is 0.
 */
export async function readJpegHeader(
  file: Blob,
): Promise<{ width: number; height: number; orientation: number }> {
  const header = { width: 0, height: 0, orientation: 1 }
  try {
    for (const { marker, content } of await readJpegSegments(file)) {
      const isExif = marker === app1Marker && content.byteLength > 6 && content.getUint32(0) === exifSignature
      if (isExif && header.orientation === 1) {
        header.orientation = readOrientation(new DataView(content.buffer, content.byteOffset + 6))
      }
      const isFrame = marker >= 0xffc0 && marker < 0xffd0 && !nonFrameMarkers.includes(marker)
      if (isFrame) [header.height, header.width] = [content.getUint16(1), content.getUint16(3)]
    }
  } catch {
    // Damaged photos aren't rotated.
  }
  return header
}

function readOrientation(tiff: DataView): number {
  const isLittleEndian = tiff.getUint16(0) === littleEndianMark
  const directory = tiff.getUint32(4, isLittleEndian)
  const count = tiff.getUint16(directory, isLittleEndian)
  for (let entry = directory + 2; entry < directory + 2 + count * 12; entry += 12) {
    if (tiff.getUint16(entry, isLittleEndian) === orientationTag) {
      return tiff.getUint16(entry + 8, isLittleEndian)
    }
  }
  return 1
}
