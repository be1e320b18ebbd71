const startOfImage = 0xffd8
const startOfScan = 0xffda
const app1Marker = 0xffe1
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
  const view = new DataView(await file.slice(0, 256 * 1024).arrayBuffer())
  try {
    if (view.getUint16(0) !== startOfImage) return header
    // Each segment starts with its marker and length. The EXIF segment comes before the first frame.
    for (let offset = 2; view.getUint16(offset) !== startOfScan; offset += 2 + view.getUint16(offset + 2)) {
      const marker = view.getUint16(offset)
      const isExif = marker === app1Marker && view.getUint32(offset + 4) === exifSignature
      if (isExif) header.orientation = readOrientation(new DataView(view.buffer, offset + 10))
      const isFrame = marker >= 0xffc0 && marker < 0xffd0 && !nonFrameMarkers.includes(marker)
      if (isFrame) {
        return { ...header, height: view.getUint16(offset + 5), width: view.getUint16(offset + 7) }
      }
    }
  } catch {
    // The header ends too early. Damaged photos aren't rotated.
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
