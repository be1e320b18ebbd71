/*
 * Feeds a deduplicator one event per letter and joins the letters that it reports as new. Because
 * ids keep rising, a repeated letter has another id than before, so only its content can reveal
 * the repetition.
 */
import { expect, test } from 'vitest'
import type { SseEvent } from '../../core/api/stream/SseTransformer'
import { TaskEventDeduplicator } from './TaskEventDeduplicator'

/** Creates one event per letter, each with a new id. */
let id = 0
const events = (letters: string): SseEvent[] =>
  [...letters].map((data) => ({ id: String(++id), event: 'message', data }))

test.each([
  ['replays everything', 'abc', [], 'abcd', 'd'],
  ['continues', 'abc', [], 'dabc', 'dabc'],
  ['continues, with a similar start by chance', 'abc', [], 'abd', 'abd'],
  ['replays its own events and those of another stream', 'abc', ['xy'], 'abxcyz', 'z'],
  ['replays the events of another stream', 'abc', ['xy'], 'xyz', 'z'],
  ['starts like another stream', 'axy', ['abc'], 'axyz', 'z'],
  ['is opened for the first time', '', ['abc'], 'abcd', 'abcd'],
])('a stream that %s has the new events $4', (_, seen, others, received, expected) => {
  const deduplicator = new TaskEventDeduplicator(events(seen), others.map(events))
  // One event can release several: in "abd", `a` and `b` are held back until `d` matches nothing,
  // then all three come out.
  const newEvents = events(received).flatMap((event) => deduplicator.filterNew(event))
  expect(newEvents.map(({ data }) => data).join('')).toBe(expected)
})
