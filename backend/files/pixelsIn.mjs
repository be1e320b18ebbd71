/** How many pixels a picture has, as its head says. Throws for other files than pictures that browsers show. */
export function pixelsIn(file) {
  const sign = file.toString('latin1', 0, 16)
  if (sign.startsWith('\x89PNG')) return file.readUInt32BE(16) * file.readUInt32BE(20)
  if (sign.startsWith('GIF8')) return file.readUInt16LE(6) * file.readUInt16LE(8)
  if (sign.startsWith('\xff\xd8')) return inJpeg(file)
  if (sign.endsWith('WEBPVP8X')) return (file.readUIntLE(24, 3) + 1) * (file.readUIntLE(27, 3) + 1)
  if (sign.endsWith('WEBPVP8L')) {
    const sides = file.readUInt32LE(21)
    return ((sides & 0x3fff) + 1) * (((sides >> 14) & 0x3fff) + 1)
  }
  if (sign.endsWith('WEBPVP8 ')) return (file.readUInt16LE(26) & 0x3fff) * (file.readUInt16LE(28) & 0x3fff)
  if (sign.includes('ftypavif')) return inAvif(file)
  throw new Error('This is no picture')
}

/** The size stands in the first frame, behind notes of any length. */
function inJpeg(file) {
  let at = 2
  for (;;) {
    while (file[at + 1] === 0xff) at++
    const kind = file[at + 1]
    if (kind >= 0xc0 && kind < 0xd0 && ![0xc4, 0xc8, 0xcc].includes(kind)) break
    at += 2 + file.readUInt16BE(at + 2)
  }
  return file.readUInt16BE(at + 5) * file.readUInt16BE(at + 7)
}

/** It may consist of several pictures: the largest counts. */
function inAvif(file) {
  let most = 0
  for (let at = file.indexOf('ispe'); at >= 0; at = file.indexOf('ispe', at + 4)) {
    most = Math.max(most, file.readUInt32BE(at + 8) * file.readUInt32BE(at + 12))
  }
  return most
}
