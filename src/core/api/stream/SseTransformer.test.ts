/*
 * Feeds event streams to the parser and compares the events as short strings of id, event name and
 * JSON-quoted data, with "-" for a missing id.
 */
import { expect, test } from 'vitest'
import { SseTransformer } from './SseTransformer'

const bytes = (text: string) => new TextEncoder().encode(text)

/** Parses the text as one chunk and byte by byte, because the network can split it anywhere. */
function parse(text: string): string[][] {
  // Single bytes split "ü" and "🙂" in the middle of a character and "\r\n" between its halves, so
  // the parser has to carry state from one call to the next.
  return [[bytes(text)], [...bytes(text)].map((byte) => Uint8Array.of(byte))].map((chunks) => {
    const transformer = new SseTransformer()
    // `flush` has to come last: it ends the decoder's input and adds the line breaks that complete
    // an unfinished event.
    const events = [...chunks.flatMap((chunk) => transformer.decode(chunk)), ...transformer.flush()]
    return events.map(({ id, event, data }) => `${id ?? '-'} ${event} ${JSON.stringify(data)}`)
  })
}

test.each([
  ['joins the data lines of an event', 'data: a\ndata: b\n\n', ['- message "a\\nb"']],
  ['skips an event without data', 'event: x\n\ndata: a\n\n', ['- message "a"']],
  ['keeps an event with empty data', 'event: x\ndata\n\n', ['- x ""']],
  ['uses an id only for its own event', 'id: 7\ndata: a\n\ndata: b\n\n', ['7 message "a"', '- message "b"']],
  ['removes one space after the colon', 'data:  a:b\n\n', ['- message " a:b"']],
  [
    'returns the last event even without an empty line after it',
    'data: a\n\ndata: ü🙂',
    ['- message "a"', '- message "ü🙂"'],
  ],
  ['ignores comments and other fields', ': hello\nretry: 3\ndata: a\n\n', ['- message "a"']],
  [
    'accepts all kinds of line breaks',
    'data: a\r\n\r\ndata: b\r\rdata: c\n\n',
    ['- message "a"', '- message "b"', '- message "c"'],
  ],
])('%s', (_, text, events) => {
  expect(parse(text)).toEqual([events, events])
})

test('throws on invalid UTF-8', () => {
  // The byte 0xff can't occur anywhere in UTF-8, so the decoder throws at once instead of waiting
  // for more bytes.
  expect(() => new SseTransformer().decode(Uint8Array.of(0xff, 0xff))).toThrow()
})
