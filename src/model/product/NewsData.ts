import { makeAutoObservable } from 'mobx'
import {
  type Codec,
  type Decoded,
  flag,
  integer,
  listOf,
  recordOf,
  required,
  text,
  validationError,
  withDefault,
} from '../../core/json/Codec'
import { SearchUrlsModel } from '../answer/SearchUrlsModel'
import { CommonMediaModel } from './CommonMediaModel'

const CoverImage = recordOf({
  url: required(text),
  thumbnail: withDefault('', text),
  theme_color: required(text),
  width: withDefault(0, integer),
  height: withDefault(0, integer),
})

/** Missing, "" and "null" all say that there is none. */
const isEmptyValue = (value: unknown) => ['', 'null', 'undefined'].includes(String(value))

const Cover: Codec<Decoded<typeof CoverImage>> = {
  read: (value) => (isEmptyValue(value) ? undefined : CoverImage.read(value)),
  findFault: (value, place) => (isEmptyValue(value) ? undefined : validationError(CoverImage, value, place)),
}

const covers = recordOf({ landscape: Cover, portrait: Cover })
const Covers: typeof covers = {
  ...covers,
  write: ({ landscape = '', portrait = '' }) => ({ landscape, portrait }),
}

const PreferenceCounts = recordOf({
  preference_counts: required(listOf(recordOf({ type: required(text), count: required(integer) }))),
})

/** A way to react to an article, and how many have done so. */
export const NewsFaceModel = recordOf({
  icon: required(text),
  key: required(text),
  showName: required(text),
  count: withDefault(0, integer),
})
export type NewsFaceModel = Decoded<typeof NewsFaceModel>

/** Says something about what is on the screen: it is written, but each article begins without it. */
const alwaysFalse: Codec<boolean> & { isRequired: true } = {
  ...withDefault(false, flag),
  read: () => false,
  findFault: () => undefined,
}

const articleRecord = recordOf({
  cover_aigc_fallback: withDefault('', text),
  cover_thumbnail: withDefault('', text),
  read_count: withDefault(0, integer),
  cover_width: withDefault(0, integer),
  aigc_fallback_theme_color: withDefault('', text),
  cover_height: withDefault(0, integer),
  news_type: withDefault('article', text),
  news_id: text,
  title: text,
  description: text,
  cover_theme_color: withDefault('', text),
  cover: withDefault('', text),
  source: withDefault('', text),
  source_url: withDefault('', text),
  published_at: integer,
  preference_counts: PreferenceCounts,
  covers: Covers,
  total_interactions: withDefault(0, integer),
  content: withDefault('', text),
  citations: withDefault([], listOf(SearchUrlsModel)),
  faceList: withDefault([], listOf(NewsFaceModel)),
  category_id: integer,
  category_type: text,
  language: text,
  preferences: withDefault('', text),
  preference_v2: withDefault('', text),
  isShowZan: alwaysFalse,
  isShowVideo: alwaysFalse,
  type: withDefault('ordinary', text),
  type_tag: text,
  cover_video_url: text,
  topic_id: text,
  topic_title: text,
})
const mediaRecord = recordOf({
  images: withDefault([], listOf(CommonMediaModel)),
  videos: withDefault([], listOf(CommonMediaModel)),
})

/** An article. What readers do with it can be observed. */
export type NewsData = Decoded<typeof articleRecord> &
  Decoded<typeof mediaRecord> & {
    cover_video_url: string
    /** The articles of a topic. */
    topic_news: NewsData[]
  }

export const NewsData: Codec<NewsData> = {
  read(value) {
    const read = {
      ...articleRecord.read(value),
      ...mediaRecord.read(value),
      ...topicRecord().read(value),
    } as NewsData
    return makeAutoObservable({
      ...read,
      cover_theme_color: themeColorOf(read),
      cover_video_url: videoUrlOf(read),
    })
  },
  findFault: (value, place) =>
    validationError(articleRecord, value, place) ??
    validationError(mediaRecord, value, place) ??
    validationError(topicRecord(), value, place),
  write: (news) => ({
    ...write(articleRecord, news),
    ...write(topicRecord(), news),
    ...write(mediaRecord, news),
  }),
}

/** Made when it is needed: articles lie within articles. */
const topicRecord = () => recordOf({ topic_news: withDefault([], listOf(NewsData)) })

const write = <T>(codec: Codec<T>, value: T) => codec.write!(value) as object

/** A picture that the assistant has drawn in place of a missing one has a colour of its own. */
function themeColorOf(news: NewsData): string {
  const { aigc_fallback_theme_color: color, cover_aigc_fallback: drawn, cover_thumbnail: small } = news
  return isEmptyValue(color) || (isEmptyValue(drawn) && isEmptyValue(small)) ? news.cover_theme_color : color
}

function videoUrlOf({ cover_video_url: film, videos, type }: NewsData): string {
  if (film !== undefined) return film
  const first = videos[0]?.video_url
  if (first === undefined) return type === 'custom' ? '111' : ''
  return /youtube\.com|youtu\.be/.test(first) ? first : ''
}
