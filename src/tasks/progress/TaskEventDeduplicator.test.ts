import { expect, test } from 'vitest'
import type { SseEvent } from '../../core/api/stream/SseTransformer'
import { TaskEventDeduplicator } from './TaskEventDeduplicator'

/** One event a letter. Their numbers never agree. */
let id = 0
const events = (letters: string): SseEvent[] =>
  [...letters].map((data) => ({ id: String(++id), event: 'message', data }))

test.each([
  ['starts over', 'abc', [], 'abcd', 'd'],
  ['goes on', 'abc', [], 'dabc', 'dabc'],
  ['goes on, and begins alike by chance', 'abc', [], 'abd', 'abd'],
  ['starts over with what another stream has told', 'abc', ['xy'], 'abxcyz', 'z'],
  ['tells what another stream has told', 'abc', ['xy'], 'xyz', 'z'],
  ['begins as another stream does', 'axy', ['abc'], 'axyz', 'z'],
  ['is opened for the first time', '', ['abc'], 'abcd', 'abcd'],
])('one that %s', (_, told, others, again, fresh) => {
  const news = new TaskEventDeduplicator(events(told), others.map(events))
  const found = events(again).flatMap((event) => news.filterNew(event))
  expect(found.map(({ data }) => data).join('')).toBe(fresh)
})
