const startOfScan = 0xffda
const application1 = 0xffe1
const orientationTag = 0x0112

/** How a JPEG is to be turned, from 1 (not at all) to 8, as its camera has noted. */
export async function exifOrientation(file: Blob): Promise<number> {
  const view = new DataView(await file.slice(0, 256 * 1024).arrayBuffer())
  try {
    // Segments of a marker and a length each; the notes lie before the picture.
    for (let at = 2; view.getUint16(at) !== startOfScan; at += 2 + view.getUint16(at + 2)) {
      const isExif = view.getUint16(at) === application1 && view.getUint32(at + 4) === 0x45786966
      if (isExif) return readOrientation(new DataView(view.buffer, at + 10))
    }
  } catch {
    // The notes end too early: a damaged photo is shown as it lies.
  }
  return 1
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
