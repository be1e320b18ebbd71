// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { observeYoutubePlayer, youtubeId } from './youtube'

/**
 * Eleven characters, including "_" and "-", which the id patterns must accept besides letters and
 * digits.
 */
const id = 'aB3_-fghijk'

test.each([
  id,
  ` https://www.youtube.com/watch?v=${id}&t=3 `,
  `https://m.youtube.com/watch?app=m&v=${id}`,
  `https://youtube.com/shorts/${id}?feature=share`,
  `https://www.youtube-nocookie.com/embed/${id}`,
  `https://youtu.be/${id}`,
])('finds the video id in "%s"', (link) => expect(youtubeId(link)).toBe(id))

// The bare id has only ten characters. In `${id}x` a twelfth follows, which the lookahead after
// the id rejects. The last host starts like YouTube's but goes on where the pattern needs a slash.
test.each([
  undefined,
  '',
  'aB3_-fghij',
  `http://youtu.be/${id}`,
  `https://youtu.be/${id}x`,
  `https://elsewhere.test/watch?v=${id}`,
  `https://www.youtube.com.elsewhere.test/watch?v=${id}`,
])('finds no video id in "%s"', (link) => expect(youtubeId(link)).toBeUndefined())

test('keeps reporting "started" when a later message only has the playback position', () => {
  const frame = document.body.appendChild(document.createElement('iframe'))
  const states: string[] = []
  const stop = observeYoutubePlayer(frame, (state) => states.push(state))
  // Only the second message matches the playing pattern. The third matches nothing, so its
  // "started" comes from the remembered `hasStarted`.
  for (const data of [
    '{"event":"onReady"}',
    '{"event":"infoDelivery","info":{"playerState":1}}',
    '{"event":"infoDelivery","info":{"currentTime":0.25}}',
  ])
    window.dispatchEvent(new MessageEvent('message', { source: frame.contentWindow, data }))
  stop()
  expect(states).toEqual(['ready', 'started', 'started'])
})
