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

/** The back end also sends "" and "null" for missing values. */
const isEmptyValue = (value: unknown) => ['', 'null', 'undefined'].includes(String(value))

const Cover: Codec<Decoded<typeof CoverImage>> = {
  read: (value) => (isEmptyValue(value) ? undefined : CoverImage.read(value)),
  findError: (value, path) => (isEmptyValue(value) ? undefined : validationError(CoverImage, value, path)),
}

const covers = recordOf({ landscape: Cover, portrait: Cover })
const Covers: typeof covers = {
  ...covers,
  write: ({ landscape = '', portrait = '' }) => ({ landscape, portrait }),
}

const PreferenceCounts = recordOf({
  preference_counts: required(listOf(recordOf({ type: required(text), count: required(integer) }))),
})

/** A reaction to an article, and how many readers chose it. */
export const NewsFaceModel = recordOf({
  icon: required(text),
  key: required(text),
  showName: required(text),
  count: withDefault(0, integer),
})
export type NewsFaceModel = Decoded<typeof NewsFaceModel>

/** UI state that is included in the JSON, but reset to false when an article is read. */
const alwaysFalse: Codec<boolean> & { isRequired: true } = {
  ...withDefault(false, flag),
  read: () => false,
  findError: () => undefined,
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

/** A news article. Its fields are observable, because readers can change them. */
export type NewsData = Decoded<typeof articleRecord> &
  Decoded<typeof mediaRecord> & {
    cover_video_url: string
    /** The articles of a topic. */
    topic_news: NewsData[]
  }

export const NewsData: Codec<NewsData> = {
  read(value) {
    const fields = {
      ...articleRecord.read(value),
      ...mediaRecord.read(value),
      ...topicRecord().read(value),
    } as NewsData
    return makeAutoObservable({
      ...fields,
      cover_theme_color: themeColorOf(fields),
      cover_video_url: videoUrlOf(fields),
    })
  },
  findError: (value, path) =>
    validationError(articleRecord, value, path) ??
    validationError(mediaRecord, value, path) ??
    validationError(topicRecord(), value, path),
  write: (news) => ({
    ...write(articleRecord, news),
    ...write(topicRecord(), news),
    ...write(mediaRecord, news),
  }),
}

/** Created lazily, because articles contain articles. */
const topicRecord = () => recordOf({ topic_news: withDefault([], listOf(NewsData)) })

const write = <T>(codec: Codec<T>, value: T) => codec.write!(value) as object

/** A generated image that replaces a missing cover has its own color. */
function themeColorOf(news: NewsData): string {
  const {
    aigc_fallback_theme_color: color,
    cover_aigc_fallback: generated,
    cover_thumbnail: thumbnail,
  } = news
  const hasGeneratedCover = !isEmptyValue(generated) || !isEmptyValue(thumbnail)
  return hasGeneratedCover && !isEmptyValue(color) ? color : news.cover_theme_color
}

/** Defaults to the first video if it's on YouTube. For custom articles without videos, the URL is always "111". */
function videoUrlOf({ cover_video_url: coverVideo, videos, type }: NewsData): string {
  if (coverVideo !== undefined) return coverVideo
  const firstVideoUrl = videos[0]?.video_url
  if (firstVideoUrl === undefined) return type === 'custom' ? '111' : ''
  return /youtube\.com|youtu\.be/.test(firstVideoUrl) ? firstVideoUrl : ''
}
