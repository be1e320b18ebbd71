import { expect, test } from 'vitest'
import { SseTransformer } from './SseTransformer'

const bytes = (text: string) => new TextEncoder().encode(text)

/** Once as a whole and once byte by byte: the network cuts where it likes. */
function read(text: string): string[][] {
  return [[bytes(text)], [...bytes(text)].map((byte) => Uint8Array.of(byte))].map((pieces) => {
    const transformer = new SseTransformer()
    const events = [...pieces.flatMap((piece) => transformer.decode(piece)), ...transformer.flush()]
    return events.map(({ id, event, data }) => `${id ?? '-'} ${event} ${JSON.stringify(data)}`)
  })
}

test.each([
  ['lines of one event', 'data: a\ndata: b\n\n', ['- message "a\\nb"']],
  ['an event without data is none', 'event: x\n\ndata: a\n\n', ['- message "a"']],
  ['empty data is data', 'event: x\ndata\n\n', ['- x ""']],
  ['an id holds for its event only', 'id: 7\ndata: a\n\ndata: b\n\n', ['7 message "a"', '- message "b"']],
  ['one blank after the colon is no content', 'data:  a:b\n\n', ['- message " a:b"']],
  ['the last event may lack its empty line', 'data: a\n\ndata: ü🙂', ['- message "a"', '- message "ü🙂"']],
  ['comments and other fields', ': hello\nretry: 3\ndata: a\n\n', ['- message "a"']],
  [
    'every kind of line end',
    'data: a\r\n\r\ndata: b\r\rdata: c\n\n',
    ['- message "a"', '- message "b"', '- message "c"'],
  ],
])('%s', (_, text, events) => {
  expect(read(text)).toEqual([events, events])
})

test('what is no UTF-8 is an error', () => {
  expect(() => new SseTransformer().decode(Uint8Array.of(0xff, 0xff))).toThrow()
})
