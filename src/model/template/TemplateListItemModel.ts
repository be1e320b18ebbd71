/*
 * Defines a template once as a table of codecs, `Fields`, from which the class takes its
 * properties, its validation, its reading and its writing. JSON enters through `fromJson`, which
 * throws on bad input, or through `read`, which turns the same failures into undefined. Both end
 * in the constructor, which lays the decoded values over the defaults.
 */
import {
  type Codec,
  type Decoded,
  fieldsOf,
  flag,
  integer,
  isObject,
  listOf,
  named,
  number,
  recordOf,
  required,
  text,
  validationError,
  withDefault,
} from '../../core/json/Codec'
import { missingInteger } from '../../core/json/missingInteger'
import { Output } from './Output'
import { AnimateVideoParams, ExtraParams, ImageParams, Resolution, VideoParams } from './TemplateParams'

export type TemplateEnumType =
  'generate_image' | 'generate_video' | 'generate_image_then_generate_video' | 'generate_animate_video'

/**
 * Gives a missing flag the value false, so that code using it needn't handle undefined.
 */
const flagOrFalse = withDefault(false, flag)
/** Only written for older versions of the app, never read. */
const writeOnly = <T>(value: T): Codec<T> => ({ read: () => value })

/**
 * Mind the two ids: the JSON key `id` holds `templateId`, while the property `id` is written as
 * `isar_id`. Reading ignores `isar_id` and yields `missingInteger` whatever the JSON contains.
 */
const Fields = recordOf({
  templateId: named('id', required(text)),
  personaId: named('persona_id', text),
  id: named('isar_id', writeOnly(missingInteger)),
  code: writeOnly(''),
  name: text,
  type: text,
  workflowCode: named('workflow_code', text as Codec<TemplateEnumType | (string & {})>),
  imageParams: named('image_params', ImageParams),
  videoParams: named('video_params', VideoParams),
  animateVideoParams: named('animate_video_params', AnimateVideoParams),
  extraParams: named('extra_params', ExtraParams),
  planLevel: named('plan_level', integer),
  /** Available output sizes. */
  resolution: listOf(Resolution),
  authorId: named('author_id', text),
  output: Output,
  createdAt: named('created_at', text),
  updatedAt: named('updated_at', text),
  isDeleted: named('is_deleted', flagOrFalse),
  likeCount: named('like_count', integer),
  collectCount: named('collect_count', integer),
  isLiked: named('is_liked', flagOrFalse),
  isCollected: named('is_collected', flagOrFalse),
  isPurchased: named('is_purchased', flagOrFalse),
  isUsable: named('is_usable', flagOrFalse),
  usageCount: named('usage_count', integer),
  userCount: named('user_count', integer),
  isPurchasedWatermark: named('is_purchased_watermark', flagOrFalse),
  isWatermarkPermission: named('is_watermark_permission', flagOrFalse),
  /** Status of the signed-in user's draft based on this template. */
  draftStatus: named('draft_status', text),
  generationProgress: named('generation_progress', number),
  estimatedCreditCost: named('estimated_credit_cost', integer),
  watermarkAndroidId: named('watermark_android_id', text),
})

/** A template for creating images or videos. Messages contain it as `template_dict`. */
export class TemplateListItemModel extends fieldsOf(Fields) {
  /**
   * These initializers run right after `super()` and before `Object.assign`, so they are defaults
   * that `values` can replace.
   */
  override id = missingInteger
  override templateId = ''

  constructor(values: Partial<TemplateListItemModel> = {}) {
    super()
    // A key that is present with the value undefined also overwrites a default; only an absent key
    // keeps it.
    Object.assign(this, values)
  }

  /** Throws if any value has the wrong type. */
  static fromJson(json: unknown): TemplateListItemModel {
    // This comes before the validation, so a missing, null, empty or zero id is reported with this
    // message. For example, `{ id: '' }` stops here.
    if (!isObject(json) || !json.id) throw new Error('templateId is null')
    // The check returns a message instead of throwing, and has to pass before `Fields.read` builds
    // the values.
    const error = validationError(Fields, json)
    if (error) throw new TypeError(error)
    return new TemplateListItemModel(Fields.read(json))
  }

  /**
   * For callers that would rather skip a bad template than fail: a single value of the wrong type
   * makes the whole result undefined.
   */
  static read(json: unknown): TemplateListItemModel | undefined {
    try {
      return TemplateListItemModel.fromJson(json)
    } catch {
      return undefined
    }
  }

  toJson() {
    // `write` is optional in a codec, hence the assertion. A new entry in `Fields` is written
    // without any change here.
    return Fields.write!(this as Decoded<typeof Fields>)
  }

  /** For `JSON.stringify`. */
  toJSON() {
    return this.toJson()
  }
}
