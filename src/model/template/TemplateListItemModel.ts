import {
  type Codec,
  type Decoded,
  faultIn,
  fieldsOf,
  flag,
  integer,
  isObject,
  listOf,
  named,
  real,
  recordOf,
  required,
  text,
  withDefault,
} from '../../core/json/Codec'
import { unset } from '../../core/json/unset'
import { Output } from './Output'
import { AnimateVideoParams, ExtraParams, ImageParams, Resolution, VideoParams } from './TemplateParams'

export type TemplateEnumType =
  'generate_image' | 'generate_video' | 'generate_image_then_generate_video' | 'generate_animate_video'

const no = withDefault(false, flag)
/** Written for older phones; nobody reads it back. */
const written = <T>(value: T): Codec<T> => ({ read: () => value })

const Fields = recordOf({
  templateId: named('id', required(text)),
  personaId: named('persona_id', text),
  id: named('isar_id', written(unset)),
  code: written(''),
  name: text,
  type: text,
  workflowCode: named('workflow_code', text as Codec<TemplateEnumType | (string & {})>),
  imageParams: named('image_params', ImageParams),
  videoParams: named('video_params', VideoParams),
  animateVideoParams: named('animate_video_params', AnimateVideoParams),
  extraParams: named('extra_params', ExtraParams),
  planLevel: named('plan_level', integer),
  /** Those to choose from. */
  resolution: listOf(Resolution),
  authorId: named('author_id', text),
  output: Output,
  createdAt: named('created_at', text),
  updatedAt: named('updated_at', text),
  isDeleted: named('is_deleted', no),
  likeCount: named('like_count', integer),
  collectCount: named('collect_count', integer),
  isLiked: named('is_liked', no),
  isCollected: named('is_collected', no),
  isPurchased: named('is_purchased', no),
  isUsable: named('is_usable', no),
  usageCount: named('usage_count', integer),
  userCount: named('user_count', integer),
  isPurchasedWatermark: named('is_purchased_watermark', no),
  isWatermarkPermission: named('is_watermark_permission', no),
  /** Of the signed-in user's draft made from the template. */
  draftStatus: named('draft_status', text),
  generationProgress: named('generation_progress', real),
  estimatedCreditCost: named('estimated_credit_cost', integer),
  watermarkAndroidId: named('watermark_android_id', text),
})

/** A recipe for images or videos, as messages carry it under "template_dict". */
export class TemplateListItemModel extends fieldsOf(Fields) {
  override id = unset
  override templateId = ''

  constructor(values: Partial<TemplateListItemModel> = {}) {
    super()
    Object.assign(this, values)
  }

  /** One value of a wrong type fails the whole template. */
  static fromJson(json: unknown): TemplateListItemModel {
    if (!isObject(json) || !json.id) throw new Error('templateId is null')
    const fault = faultIn(Fields, json)
    if (fault) throw new TypeError(fault)
    return new TemplateListItemModel(Fields.read(json))
  }

  /** One that can't be read is as good as none. */
  static read(json: unknown): TemplateListItemModel | undefined {
    try {
      return TemplateListItemModel.fromJson(json)
    } catch {
      return undefined
    }
  }

  toJson() {
    return Fields.write!(this as Decoded<typeof Fields>)
  }

  /** For `JSON.stringify`. */
  toJSON() {
    return this.toJson()
  }
}
