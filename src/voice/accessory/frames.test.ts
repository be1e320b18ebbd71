/*
 * Checks the frame validation and the fixed acknowledgement against `appCrc16`.
 */
import { expect, test } from 'vitest'
import { acknowledgementFrame, appCrc16, isDoubleClick } from './frames'

// The valid frame has 7 bytes: 6 of overhead and 1 of data, as its length 01 00 says. Its checksum
// 5e c1 reads as 0xc15e.
test.each([
  ['a valid frame', 'ff02010005 5ec1', true],
  ['a wrong checksum', 'ff02010005 5ec2', false],
  ['a wrong length', 'ff02020005 5ec1', false],
  ['another header', 'fe02010005 5ec1', false],
  ['too short', 'ff0201', false],
])('%s: isDoubleClick() → $2', (_, hex, expected) => {
  const bytes = Buffer.from(hex.replace(' ', ''), 'hex')
  expect(isDoubleClick(new Uint8Array(bytes))).toBe(expected)
})

test('the acknowledgement ends with a valid checksum', () => {
  const crc = appCrc16(acknowledgementFrame.subarray(0, -2))
  expect([...acknowledgementFrame.subarray(-2)]).toEqual([crc & 0xff, crc >> 8])
})
