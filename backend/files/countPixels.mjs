/** Reads the number of pixels from an image's header. Throws for files that aren't images in a web format. */
export function countPixels(file) {
  const signature = file.toString('latin1', 0, 16)
  if (signature.startsWith('\x89PNG')) return file.readUInt32BE(16) * file.readUInt32BE(20)
  if (signature.startsWith('GIF8')) return file.readUInt16LE(6) * file.readUInt16LE(8)
  if (signature.startsWith('\xff\xd8')) return countJpegPixels(file)
  if (signature.startsWith('RIFF')) return countWebpPixels(file)
  if (signature.includes('ftypavif')) return countAvifPixels(file)
  throw new Error('Not an image')
}

/** The size is in the first frame header, after metadata of any length. Some cameras leave stray bytes in between. */
function countJpegPixels(file) {
  for (let offset = 2; offset < file.length; ) {
    const marker = file[offset + 1]
    const isMarker = file[offset] === 0xff && marker !== 0xff && marker !== 0
    const isFrameHeader = marker >= 0xc0 && marker < 0xd0 && ![0xc4, 0xc8, 0xcc].includes(marker)
    if (!isMarker) offset++
    else if (isFrameHeader) {
      return file.readUInt16BE(offset + 5) * file.readUInt16BE(offset + 7)
    } else offset += 2 + file.readUInt16BE(offset + 2)
  }
  throw new Error('This JPEG has no frame header')
}

/** Returns the largest size in the file, because the header can claim less than what the frames contain. */
function countWebpPixels(file) {
  let maxPixels = 0
  for (let offset = 12; offset + 8 < file.length; ) {
    const chunkType = file.toString('latin1', offset, offset + 4)
    const length = file.readUInt32LE(offset + 4)
    const start = offset + 8
    // Three kinds of chunks contain a size: the header of extended files, lossy frames and lossless frames.
    let [width, height] = [0, 0]
    if (chunkType === 'VP8X')
      [width, height] = [4, 7].map((position) => file.readUIntLE(start + position, 3) + 1)
    if (chunkType === 'VP8 ')
      [width, height] = [6, 8].map((position) => file.readUInt16LE(start + position) & 0x3fff)
    if (chunkType === 'VP8L') {
      const sides = file.readUInt32LE(start + 1)
      ;[width, height] = [sides, sides >> 14].map((side) => (side & 0x3fff) + 1)
    }
    maxPixels = Math.max(maxPixels, width * height)
    // Animation frames contain nested chunks.
    offset = chunkType === 'ANMF' ? start + 16 : start + length + (length % 2)
  }
  return maxPixels
}

/** The file can contain several images. Returns the size of the largest one. */
function countAvifPixels(file) {
  let maxPixels = 0
  for (let offset = file.indexOf('ispe'); offset >= 0; offset = file.indexOf('ispe', offset + 4)) {
    maxPixels = Math.max(maxPixels, file.readUInt32BE(offset + 8) * file.readUInt32BE(offset + 12))
  }
  return maxPixels
}
