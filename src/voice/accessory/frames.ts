/**
 * Frames between the headset and the app: 0xFF, a command, the length of the data in two bytes, the data, and a
 * checksum in two bytes. Numbers are little-endian.
 */
const frameHeader = 0xff
const frameOverhead = 6

/** Confirms a frame to the headset, which expects a big-endian length here, unlike everywhere else. */
export const acknowledgementFrame = Uint8Array.of(frameHeader, 1, 0, 1, 1, 0x07, 0x1e)

/** Every valid frame from the headset is a double click, whatever its command and data. */
export function isDoubleClick(frame: Uint8Array): boolean {
  if (frame.length < frameOverhead || frame[0] !== frameHeader) return false
  const view = new DataView(frame.buffer, frame.byteOffset, frame.byteLength)
  const end = frame.length - 2
  const hasValidLength = view.getUint16(2, true) === frame.length - frameOverhead
  const hasValidChecksum = view.getUint16(end, true) === appCrc16(frame.subarray(0, end))
  return hasValidLength && hasValidChecksum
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
