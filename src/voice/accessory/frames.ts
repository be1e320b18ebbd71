/**
 * What the accessory and the app say to each other: 0xFF, a command, the length of the data in two bytes, the data, and
 * a checksum in two bytes. Numbers begin with their low byte.
 */
const frameHeader = 0xff
const frameOverhead = 6

/** Tells the accessory that its frame has arrived. Its length is the one thing that it wants the other way round. */
export const acknowledgement = Uint8Array.of(frameHeader, 1, 0, 1, 1, 0x07, 0x1e)

/** Every sound frame of the accessory is a double click, whatever its command and data. */
export function isDoubleClick(frame: Uint8Array): boolean {
  if (frame.length < frameOverhead || frame[0] !== frameHeader) return false
  const numbers = new DataView(frame.buffer, frame.byteOffset, frame.byteLength)
  const end = frame.length - 2
  return (
    numbers.getUint16(2, true) === frame.length - frameOverhead &&
    numbers.getUint16(end, true) === appCrc16(frame.subarray(0, end))
  )
}

/** CRC-16/CCITT-FALSE. */
export function appCrc16(bytes: Uint8Array): number {
  let crc = 0xffff
  for (const byte of bytes) {
    crc ^= byte << 8
    for (let bit = 0; bit < 8; bit++) crc = ((crc << 1) ^ (crc & 0x8000 ? 0x1021 : 0)) & 0xffff
  }
  return crc
}
