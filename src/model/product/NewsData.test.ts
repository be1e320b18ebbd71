/*
 * Checks how article JSON becomes an observable `NewsData`: the defaults and derived cover fields
 * it gets, the input that is refused, and that a changed field reaches MobX observers. The cases
 * share one strict reader.
 */
import { autorun, runInAction } from 'mobx'
import { expect, test } from 'vitest'
import { strictly } from '../../core/json/Codec'
import { NewsData } from './NewsData'

const read = (json: object) => strictly(NewsData).read(json)
const withVideo = (video_url: string) => ({ videos: [{ video_url }] })

test.each([
  [{}, { news_type: 'article', type: 'ordinary', cover: '', read_count: 0, cover_video_url: '' }],
  [{ type: 'custom' }, { cover_video_url: '111' }],
  [{ type: 'custom', ...withVideo('https://youtu.be/x') }, { cover_video_url: 'https://youtu.be/x' }],
  [withVideo('https://example.com/x.mp4'), { cover_video_url: '' }],
  [{ aigc_fallback_theme_color: '#fff', cover_theme_color: '#000' }, { cover_theme_color: '#000' }],
  [{ aigc_fallback_theme_color: '#fff', cover_thumbnail: 'x' }, { cover_theme_color: '#fff' }],
  [{ aigc_fallback_theme_color: 'null', cover_thumbnail: 'x' }, { cover_theme_color: '' }],
  [{ isShowZan: true, topic_news: [{ topic_news: [{}] }] }, { isShowZan: false }],
  [
    { covers: { landscape: '', portrait: { url: 'u', theme_color: 'c' } } },
    { covers: { portrait: { url: 'u', theme_color: 'c', thumbnail: '', width: 0, height: 0 } } },
  ],
])('%j reads as %j', (json, expected) => {
  const news = read(json)!
  // Matches only the listed fields, so a row names just the ones it is about.
  expect(news).toMatchObject(expected)
  // Reading what was written must change nothing: a derived "111" is written out and then kept as
  // a given URL, and a missing landscape cover goes out as "" and comes back as undefined.
  expect(read(NewsData.write!(news) as object)).toEqual(news)
})

test.each([
  { news_id: 42 },
  { read_count: 1.5 },
  { covers: { portrait: { url: 'u' } } },
  { preference_counts: {} },
  { citations: {} },
  { videos: ['x'] },
  { topic_news: [{ title: 5 }] },
])('rejects %j as an article', (json) => {
  expect(read(json)).toBeUndefined()
})

test('notifies observers when the read count changes', () => {
  const news = read({ read_count: 1 })!
  const counts: number[] = []
  // Runs once immediately, which records 1; the increment then triggers the second run with 2.
  autorun(() => counts.push(news.read_count))
  runInAction(() => news.read_count++)
  expect(counts).toEqual([1, 2])
})
