/*
 * Checks the caption codec against hand-written bytes, then against its own encoder.
 */
import { expect, test } from 'vitest'
import { decodeSubtitleMessage, encodeSubtitleMessage } from './SubtitleMessage'

const bytes = (hex: string) => new Uint8Array(Buffer.from(hex.replaceAll(' ', ''), 'hex'))

test('reads speaker and words, and skips all other fields', () => {
  const translation = '72 0b 08 01 12 02 6672 1a 03 6f7569'
  const word = '52 0f 0a 03 6f7569 10 05 20 01 29 000000000000f03f'
  const otherFields = '08 01 30 ffffffffffffffffff01 8a01 02 6162'
  // Tag `20` is field 4 as a varint, and `ea07` gives 106 + 7 × 128 = 1002. The second word has no
  // field 4, so `isFinal` keeps its default.
  const message = bytes(`${otherFields} 20 ea07 ${word} ${translation} 52 06 0a 04 f09f9882`)
  expect(decodeSubtitleMessage(message)).toEqual({
    uid: 1002,
    words: [
      { text: 'oui', isFinal: true },
      { text: '😂', isFinal: false },
    ],
    culture: '',
  })
  // Tag `58` is field 11, which is ignored, so only the defaults remain.
  expect(decodeSubtitleMessage(bytes('58 01'))).toEqual({ uid: 0, words: [], culture: '' })
})

test('decodes to the same message after encoding', () => {
  const message = { uid: 2 ** 31 - 1, words: [{ text: '明天见', isFinal: true }], culture: 'zh-CN' }
  expect(decodeSubtitleMessage(encodeSubtitleMessage(message))).toEqual(message)
})
