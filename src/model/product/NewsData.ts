import { makeAutoObservable } from 'mobx'
import {
  type Codec,
  type Decoded,
  faultIn,
  flag,
  integer,
  listOf,
  recordOf,
  required,
  text,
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
const isNothing = (value: unknown) => ['', 'null', 'undefined'].includes(String(value))

const Cover: Codec<Decoded<typeof CoverImage>> = {
  read: (value) => (isNothing(value) ? undefined : CoverImage.read(value)),
  findFault: (value, place) => (isNothing(value) ? undefined : faultIn(CoverImage, value, place)),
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
const unread: Codec<boolean> & { isRequired: true } = {
  ...withDefault(false, flag),
  read: () => false,
  findFault: () => undefined,
}

const article = recordOf({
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
  isShowZan: unread,
  isShowVideo: unread,
  type: withDefault('ordinary', text),
  type_tag: text,
  cover_video_url: text,
  topic_id: text,
  topic_title: text,
})
const media = recordOf({
  images: withDefault([], listOf(CommonMediaModel)),
  videos: withDefault([], listOf(CommonMediaModel)),
})

/** An article. What readers do with it can be observed. */
export type NewsData = Decoded<typeof article> &
  Decoded<typeof media> & {
    cover_video_url: string
    /** The articles of a topic. */
    topic_news: NewsData[]
  }

export const NewsData: Codec<NewsData> = {
  read(value) {
    const read = { ...article.read(value), ...media.read(value), ...topic().read(value) } as NewsData
    return makeAutoObservable({ ...read, cover_theme_color: themeOf(read), cover_video_url: filmOf(read) })
  },
  findFault: (value, place) =>
    faultIn(article, value, place) ?? faultIn(media, value, place) ?? faultIn(topic(), value, place),
  write: (news) => ({ ...write(article, news), ...write(topic(), news), ...write(media, news) }),
}

/** Made when it is needed: articles lie within articles. */
const topic = () => recordOf({ topic_news: withDefault([], listOf(NewsData)) })

const write = <T>(codec: Codec<T>, value: T) => codec.write!(value) as object

/** A picture that the assistant has drawn in place of a missing one has a colour of its own. */
function themeOf(news: NewsData): string {
  const { aigc_fallback_theme_color: color, cover_aigc_fallback: drawn, cover_thumbnail: small } = news
  return isNothing(color) || (isNothing(drawn) && isNothing(small)) ? news.cover_theme_color : color
}

function filmOf({ cover_video_url: film, videos, type }: NewsData): string {
  if (film !== undefined) return film
  const first = videos[0]?.video_url
  if (first === undefined) return type === 'custom' ? '111' : ''
  return /youtube\.com|youtu\.be/.test(first) ? first : ''
}
