import { expect, test } from 'vitest'
import { TemplateListItemModel } from '../../model/template/TemplateListItemModel'
import { openTestDatabase } from '../testing/testDatabase'
import { TemplateModelHelper } from './TemplateModelHelper'

const emptyTemplate = {
  id: 't1',
  persona_id: null,
  isar_id: -(2 ** 63),
  code: '',
  name: null,
  type: null,
  workflow_code: null,
  image_params: null,
  video_params: null,
  animate_video_params: null,
  extra_params: null,
  plan_level: null,
  resolution: null,
  author_id: null,
  output: null,
  created_at: null,
  updated_at: null,
  is_deleted: false,
  like_count: null,
  collect_count: null,
  is_liked: false,
  is_collected: false,
  is_purchased: false,
  is_usable: false,
  usage_count: null,
  user_count: null,
  is_purchased_watermark: false,
  is_watermark_permission: false,
  draft_status: null,
  generation_progress: null,
  estimated_credit_cost: null,
  watermark_android_id: null,
}

const reference = {
  uri: 'https://a/1.png',
  type: 'image',
  custom_type: null,
  object_detection: 'face',
  thumbnail_uri: null,
  required: 'False',
}

const sample = {
  fps: 30,
  uri: 'https://a/1.mp4',
  mode: null,
  type: 'video',
  cover: '',
  width: 1080,
  height: 1920,
  duration: 5,
  resolution: '1080p',
  thumbnail_uri: null,
  first_frame: 'https://a/1.jpg',
  subtitle: null,
  webm_fps: 24,
  webm_uri: 'https://a/1.webm',
  webm_duration: 5,
  ratio: '9:16',
  webp_fps: 12,
  webp_uri: 'https://a/1.webp',
  webp_duration: 4,
}

const imageParams = {
  model: 'm',
  prompt: { content: 'A cat', is_editable: true },
  image_mode: 'i2i',
  references: [reference, { ...reference, required: 'True' }],
  image_count: 2,
  default_display: false,
}
const { prompt, ...animateVideoParams } = imageParams

/** Every value differs from its default. */
const fullTemplate = {
  ...emptyTemplate,
  persona_id: 'p',
  name: 'Cat',
  type: 'fun',
  workflow_code: 'generate_video',
  image_params: imageParams,
  video_params: { mode: 'fast', audio: { type: 'bgm', config: { uri: 'https://a/1.mp3' } }, ...imageParams },
  animate_video_params: animateVideoParams,
  extra_params: { image_read_in_image_generation: true, image_read_in_video_generation: false, seed: '42' },
  plan_level: 1,
  resolution: [{ type: '1080p', level: 2, credits: 10 }],
  author_id: 'a',
  output: { data: [sample] },
  created_at: '2030-01-01',
  updated_at: '2030-01-02',
  is_deleted: true,
  like_count: 1,
  collect_count: 2,
  is_liked: true,
  is_collected: true,
  is_purchased: true,
  is_usable: true,
  usage_count: 3,
  user_count: 4,
  is_purchased_watermark: true,
  is_watermark_permission: true,
  draft_status: 'generating',
  generation_progress: 0.5,
  estimated_credit_cost: 5,
  watermark_android_id: 'w',
}

const emptyParams = { image_mode: null, image_count: null, default_display: null }
const emptySample = Object.fromEntries(Object.keys(sample).map((key) => [key, null]))

// Compares JSON text, so that the order of the keys counts.
test.each([
  ['nothing but an id', { id: 't1' }, emptyTemplate],
  ['everything', fullTemplate, fullTemplate],
  ['a code, which is ignored', { ...emptyTemplate, code: 'c', isar_id: 7, unknown: 1 }, emptyTemplate],
  [
    'empty parameters',
    { id: 't1', image_params: {} },
    { ...emptyTemplate, image_params: { model: null, ...emptyParams } },
  ],
  [
    'empty video parameters',
    { id: 't1', video_params: { audio: {}, references: [{}] }, animate_video_params: { model: null } },
    {
      ...emptyTemplate,
      video_params: {
        mode: null,
        audio: { type: null, config: null },
        model: null,
        image_mode: null,
        references: [
          {
            uri: null,
            type: null,
            custom_type: null,
            object_detection: null,
            thumbnail_uri: null,
            required: 'True',
          },
        ],
        image_count: null,
        default_display: null,
      },
      animate_video_params: { model: '', ...emptyParams },
    },
  ],
  [
    'empty lists and samples',
    { id: 't1', resolution: [], output: { data: [{}] } },
    { ...emptyTemplate, resolution: [], output: { data: [emptySample] } },
  ],
])('fromJson() and toJson() convert a template with %s', (_, json, written) => {
  expect(JSON.stringify(TemplateListItemModel.fromJson(json))).toBe(JSON.stringify(written))
})

test.each([
  [{}, 'templateId is null'],
  [{ id: '' }, 'templateId is null'],
  [{ id: 42 }, 'id'],
  [{ id: 't1', is_liked: 'true' }, 'is_liked'],
  [{ id: 't1', like_count: 2.5 }, 'like_count'],
  [{ id: 't1', resolution: ['1080p'] }, 'resolution[0]'],
  [{ id: 't1', extra_params: { seed: 42 } }, 'seed'],
  [{ id: 't1', image_params: { prompt: 'A cat' } }, 'prompt'],
  [{ id: 't1', image_params: { references: [{ required: false }] } }, 'required'],
  [{ id: 't1', video_params: { audio: { config: 'uri' } } }, 'config'],
  [{ id: 't1', output: { data: [null] } }, 'data[0]'],
  [{ id: 't1', output: { data: {} } }, 'data'],
])('fromJson() rejects %j: $1', (json, reason) => {
  expect(() => TemplateListItemModel.fromJson(json)).toThrow(reason)
})

test('returns the ten newest templates, with all fields, without waiting', async () => {
  expect(TemplateModelHelper.getLatestTemplatesSync()).toEqual([])
  const manager = await openTestDatabase()
  const templates = Array.from({ length: 12 }, (_, index) =>
    TemplateListItemModel.fromJson({ ...fullTemplate, id: `t${index}` }),
  )
  await manager.addOrUpdateAll(templates)

  expect(TemplateModelHelper.getLatestTemplatesSync()).toEqual(templates.slice(2).reverse())
})
