/** How many pixels a picture has, as its head says. Throws for other files than pictures that browsers show. */
export function pixelsIn(file) {
  const sign = file.toString('latin1', 0, 16)
  if (sign.startsWith('\x89PNG')) return file.readUInt32BE(16) * file.readUInt32BE(20)
  if (sign.startsWith('GIF8')) return file.readUInt16LE(6) * file.readUInt16LE(8)
  if (sign.startsWith('\xff\xd8')) return inJpeg(file)
  if (sign.startsWith('RIFF')) return inWebp(file)
  if (sign.includes('ftypavif')) return inAvif(file)
  throw new Error('This is no picture')
}

/** The size stands in the first frame, behind notes of any length. Some cameras leave stray bytes between these. */
function inJpeg(file) {
  for (let at = 2; at < file.length; ) {
    const kind = file[at + 1]
    if (file[at] !== 0xff || kind === 0xff || kind === 0) at++
    else if (kind >= 0xc0 && kind < 0xd0 && ![0xc4, 0xc8, 0xcc].includes(kind)) {
      return file.readUInt16BE(at + 5) * file.readUInt16BE(at + 7)
    } else at += 2 + file.readUInt16BE(at + 2)
  }
  throw new Error('This picture has no size')
}

/** Its head may promise less than what lies in it, in one part or in several: the largest counts. */
function inWebp(file) {
  let most = 0
  for (let at = 12; at + 8 < file.length; ) {
    const kind = file.toString('latin1', at, at + 4)
    const length = file.readUInt32LE(at + 4)
    const start = at + 8
    let [width, height] = [0, 0]
    if (kind === 'VP8X') [width, height] = [4, 7].map((place) => file.readUIntLE(start + place, 3) + 1)
    if (kind === 'VP8 ') [width, height] = [6, 8].map((place) => file.readUInt16LE(start + place) & 0x3fff)
    if (kind === 'VP8L') {
      const sides = file.readUInt32LE(start + 1)
      ;[width, height] = [sides, sides >> 14].map((side) => (side & 0x3fff) + 1)
    }
    most = Math.max(most, width * height)
    // What moves has its pictures one level deeper.
    at = kind === 'ANMF' ? start + 16 : start + length + (length % 2)
  }
  return most
}

/** It may consist of several pictures: the largest counts. */
function inAvif(file) {
  let most = 0
  for (let at = file.indexOf('ispe'); at >= 0; at = file.indexOf('ispe', at + 4)) {
    most = Math.max(most, file.readUInt32BE(at + 8) * file.readUInt32BE(at + 12))
  }
  return most
}
