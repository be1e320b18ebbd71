/*
 * Checks the rounding and unit boundaries of formatFileSize: exactly 1024 bytes still prints as
 * bytes.
 */
import { expect, test } from 'vitest'
import { formatFileSize } from './FullImageDownload'

test.each([
  [0, '0B'],
  [512, '512.00B'],
  [1024, '1024.00B'],
  [1025, '1.00KB'],
  [1048576, '1.00MB'],
  [2500000, '2.38MB'],
  [3 * 1024 ** 3, '3.00GB'],
])('formats %i bytes as %s', (bytes, text) => expect(formatFileSize(bytes)).toBe(text))
