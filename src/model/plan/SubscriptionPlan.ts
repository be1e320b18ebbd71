import {
  type Codec,
  coercedText,
  type Decoded,
  integer,
  isObject,
  named,
  number,
  parseJsonObject,
  recordOf,
  text,
  withDefault,
} from '../../core/json/Codec'

/** A feature of a plan, possibly with a demo video. */
export interface DescriptionItem {
  text: string
  iconUrl: string
  videoUrl?: string
  firstImageUrl?: string
  /** Size of the video. */
  width?: number
  height?: number
}

const Quotas = recordOf({
  ai_slides_pages: integer,
  research_counts: integer,
  design_image_shots: integer,
  design_video_seconds: integer,
})

/** Arrives as a JSON string. */
const quotasFromJson: Codec<Decoded<typeof Quotas>> = {
  read(value) {
    const quotas = parseJsonObject(text.read(value))
    return quotas && !Quotas.findError!(quotas, '') ? Quotas.read(quotas) : undefined
  },
}

/** An invalid item discards the whole list, but not the plan. */
const description: Codec<DescriptionItem[]> = {
  read(value) {
    const items = Array.isArray(value) ? value.map(parseDescriptionItem) : []
    return items.every((item) => item !== undefined) ? items : []
  },
}

/** Accepts plain texts, too. Undefined if a width or height isn't a number. */
function parseDescriptionItem(value: unknown): DescriptionItem | undefined {
  if (!isObject(value)) return { text: coercedText.read(value) ?? '', iconUrl: '' }
  const readText = (...keys: string[]) =>
    coercedText.read(keys.map((key) => value[key]).find((each) => each != null))
  const dimensions = [value.width, value.height].filter((length) => length != null)
  if (dimensions.some((length) => number.read(length) === undefined)) return undefined
  const [videoUrl, firstImageUrl] = [
    readText('video_url', 'videoUrl'),
    readText('first_image_url', 'firstImageUrl'),
  ]
  const [width, height] = [number.read(value.width), number.read(value.height)]
  return {
    text: readText('text') ?? '',
    iconUrl: readText('icon_url', 'iconUrl') ?? '',
    ...(videoUrl !== undefined && { videoUrl }),
    ...(firstImageUrl !== undefined && { firstImageUrl }),
    ...(width !== undefined && { width }),
    ...(height !== undefined && { height }),
  }
}

/** A plan with one billing period. Plans with the same name only differ in `duration`. */
export const SubscriptionPlan = recordOf({
  id: coercedText,
  name: withDefault('', coercedText),
  /** Higher for better plans. */
  levels: integer,
  /** Billing period in months. */
  duration: integer,
  /** The plan's id in the app store. */
  androidProductId: named('android_product_id', text),
  regulation: quotasFromJson,
  description: withDefault([], description),
})
export type SubscriptionPlan = Decoded<typeof SubscriptionPlan>
