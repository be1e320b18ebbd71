import {
  type Codec,
  coercedText,
  type Decoded,
  integer,
  isObject,
  named,
  parseJsonObject,
  real,
  recordOf,
  text,
  withDefault,
} from '../../core/json/Codec'

/** One line of what a plan brings, some with a film that shows it. */
export interface DescriptionItem {
  text: string
  iconUrl: string
  videoUrl?: string
  firstImageUrl?: string
  /** Of the film. */
  width?: number
  height?: number
}

const Quotas = recordOf({
  ai_slides_pages: integer,
  research_counts: integer,
  design_image_shots: integer,
  design_video_seconds: integer,
})

/** A JSON object within a text. */
const quotasFromJson: Codec<Decoded<typeof Quotas>> = {
  read(value) {
    const quotas = parseJsonObject(text.read(value))
    return quotas && !Quotas.findFault!(quotas, '') ? Quotas.read(quotas) : undefined
  },
}

/** One line that can't be read takes the others with it, but not the plan. */
const description: Codec<DescriptionItem[]> = {
  read(value) {
    const lines = Array.isArray(value) ? value.map(parseDescriptionItem) : []
    return lines.every((line) => line !== undefined) ? lines : []
  },
}

function parseDescriptionItem(value: unknown): DescriptionItem | undefined {
  if (!isObject(value)) return { text: coercedText.read(value) ?? '', iconUrl: '' }
  const textOf = (...keys: string[]) =>
    coercedText.read(keys.map((key) => value[key]).find((each) => each != null))
  const sizes = [value.width, value.height].filter((size) => size != null)
  if (sizes.some((size) => real.read(size) === undefined)) return undefined
  const [videoUrl, firstImageUrl] = [
    textOf('video_url', 'videoUrl'),
    textOf('first_image_url', 'firstImageUrl'),
  ]
  const [width, height] = [real.read(value.width), real.read(value.height)]
  return {
    text: textOf('text') ?? '',
    iconUrl: textOf('icon_url', 'iconUrl') ?? '',
    ...(videoUrl !== undefined && { videoUrl }),
    ...(firstImageUrl !== undefined && { firstImageUrl }),
    ...(width !== undefined && { width }),
    ...(height !== undefined && { height }),
  }
}

/** One way to have a plan: those of one name differ in how long a payment lasts. */
export const SubscriptionPlan = recordOf({
  id: coercedText,
  name: withDefault('', coercedText),
  /** A higher one is a higher plan. */
  levels: integer,
  /** In months. */
  duration: integer,
  /** What the phone's store knows it by. */
  androidProductId: named('android_product_id', text),
  regulation: quotasFromJson,
  description: withDefault([], description),
})
export type SubscriptionPlan = Decoded<typeof SubscriptionPlan>
