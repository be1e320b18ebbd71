const startOfImage = 0xffd8
const startOfScan = 0xffda
const app1Marker = 0xffe1
/** Between those of the frames, which begin with their size. */
const nonFrameMarkers = [0xffc4, 0xffc8, 0xffcc]
const orientationTag = 0x0112

/**
 * What a JPEG says before its pixels: how many they are, and how it is to be turned, from 1 (not at all) to 8, as its
 * camera has noted. No other file has a size here.
 */
export async function readJpegHeader(
  file: Blob,
): Promise<{ width: number; height: number; orientation: number }> {
  const head = { width: 0, height: 0, orientation: 1 }
  const view = new DataView(await file.slice(0, 256 * 1024).arrayBuffer())
  try {
    if (view.getUint16(0) !== startOfImage) return head
    // Segments of a marker and a length each; the notes lie before the picture.
    for (let at = 2; view.getUint16(at) !== startOfScan; at += 2 + view.getUint16(at + 2)) {
      const marker = view.getUint16(at)
      const isExif = marker === app1Marker && view.getUint32(at + 4) === 0x45786966
      if (isExif) head.orientation = readOrientation(new DataView(view.buffer, at + 10))
      if (marker >= 0xffc0 && marker < 0xffd0 && !nonFrameMarkers.includes(marker)) {
        return { ...head, height: view.getUint16(at + 5), width: view.getUint16(at + 7) }
      }
    }
  } catch {
    // The notes end too early: a damaged photo is shown as it lies.
  }
  return head
}

function readOrientation(notes: DataView): number {
  const isLittleEndian = notes.getUint16(0) === 0x4949
  const table = notes.getUint32(4, isLittleEndian)
  const count = notes.getUint16(table, isLittleEndian)
  for (let entry = table + 2; entry < table + 2 + count * 12; entry += 12) {
    if (notes.getUint16(entry, isLittleEndian) === orientationTag) {
      return notes.getUint16(entry + 8, isLittleEndian)
    }
  }
  return 1
}
