import { JsonFields } from '../../core/json/JsonFields'
import { unset } from '../../core/json/unset'
import { withNulls } from '../../core/json/withNulls'
import { AnimateVideoParams } from './AnimateVideoParams'
import { ExtraParams } from './ExtraParams'
import { ImageParams } from './ImageParams'
import { Output } from './Output'
import { Resolution } from './Resolution'
import { VideoParams } from './VideoParams'

/** A recipe for images or videos, as messages carry it under "template_dict". */
export class TemplateListItemModel {
  id = unset
  templateId = ''
  code?: string
  personaId?: string
  name?: string
  type?: string
  workflowCode?:
    | 'generate_image'
    | 'generate_video'
    | 'generate_image_then_generate_video'
    | 'generate_animate_video'
    | (string & {})
  imageParams?: ImageParams
  videoParams?: VideoParams
  animateVideoParams?: AnimateVideoParams
  extraParams?: ExtraParams
  planLevel?: number
  /** Those to choose from. */
  resolution?: Resolution[]
  authorId?: string
  output?: Output
  createdAt?: string
  updatedAt?: string
  isDeleted?: boolean
  likeCount?: number
  collectCount?: number
  isLiked?: boolean
  isCollected?: boolean
  isPurchased?: boolean
  isUsable?: boolean
  usageCount?: number
  userCount?: number
  isPurchasedWatermark?: boolean
  isWatermarkPermission?: boolean
  /** Of the signed-in user's draft made from the template. */
  draftStatus?: string
  generationProgress?: number
  estimatedCreditCost?: number
  watermarkAndroidId?: string

  constructor(values: Partial<TemplateListItemModel> = {}) {
    Object.assign(this, values)
  }

  /** One value of a wrong type fails the whole template. */
  static fromJson(json: unknown): TemplateListItemModel {
    const fields = new JsonFields(json)
    if (!fields.anyAsText('id')) throw new Error('templateId is null')
    const imageParams = fields.object('image_params')
    const videoParams = fields.object('video_params')
    const animateVideoParams = fields.object('animate_video_params')
    const extraParams = fields.object('extra_params')
    const output = fields.object('output')
    return new TemplateListItemModel({
      templateId: fields.text('id'),
      code: '',
      personaId: fields.text('persona_id'),
      name: fields.text('name'),
      type: fields.text('type'),
      workflowCode: fields.text('workflow_code'),
      imageParams: imageParams && ImageParams.fromJson(imageParams),
      videoParams: videoParams && VideoParams.fromJson(videoParams),
      animateVideoParams: animateVideoParams && AnimateVideoParams.fromJson(animateVideoParams),
      extraParams: extraParams && ExtraParams.fromJson(extraParams),
      planLevel: fields.integer('plan_level'),
      resolution: fields.list('resolution')?.map(Resolution.fromJson),
      authorId: fields.text('author_id'),
      output: output && Output.fromJson(output),
      createdAt: fields.text('created_at'),
      updatedAt: fields.text('updated_at'),
      isDeleted: fields.flag('is_deleted') ?? false,
      likeCount: fields.integer('like_count'),
      collectCount: fields.integer('collect_count'),
      isLiked: fields.flag('is_liked') ?? false,
      isCollected: fields.flag('is_collected') ?? false,
      isPurchased: fields.flag('is_purchased') ?? false,
      isUsable: fields.flag('is_usable') ?? false,
      usageCount: fields.integer('usage_count'),
      userCount: fields.integer('user_count'),
      isPurchasedWatermark: fields.flag('is_purchased_watermark') ?? false,
      isWatermarkPermission: fields.flag('is_watermark_permission') ?? false,
      draftStatus: fields.text('draft_status'),
      generationProgress: fields.number('generation_progress'),
      estimatedCreditCost: fields.integer('estimated_credit_cost'),
      watermarkAndroidId: fields.text('watermark_android_id'),
    })
  }

  /** "isar_id" and "code" are written for older phones; nobody reads them back. */
  toJson() {
    return withNulls({
      id: this.templateId,
      persona_id: this.personaId,
      isar_id: this.id,
      code: this.code,
      name: this.name,
      type: this.type,
      workflow_code: this.workflowCode,
      image_params: this.imageParams && ImageParams.toJson(this.imageParams),
      video_params: this.videoParams && VideoParams.toJson(this.videoParams),
      animate_video_params: this.animateVideoParams && AnimateVideoParams.toJson(this.animateVideoParams),
      extra_params: this.extraParams && ExtraParams.toJson(this.extraParams),
      plan_level: this.planLevel,
      resolution: this.resolution?.map(Resolution.toJson),
      author_id: this.authorId,
      output: this.output && Output.toJson(this.output),
      created_at: this.createdAt,
      updated_at: this.updatedAt,
      is_deleted: this.isDeleted,
      like_count: this.likeCount,
      collect_count: this.collectCount,
      is_liked: this.isLiked,
      is_collected: this.isCollected,
      is_purchased: this.isPurchased,
      is_usable: this.isUsable,
      usage_count: this.usageCount,
      user_count: this.userCount,
      is_purchased_watermark: this.isPurchasedWatermark,
      is_watermark_permission: this.isWatermarkPermission,
      draft_status: this.draftStatus,
      generation_progress: this.generationProgress,
      estimated_credit_cost: this.estimatedCreditCost,
      watermark_android_id: this.watermarkAndroidId,
    })
  }

  /** For `JSON.stringify`. */
  toJSON() {
    return this.toJson()
  }
}
