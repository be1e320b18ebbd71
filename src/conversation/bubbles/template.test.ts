/*
 * Feeds raw JSON through the parsers and checks which pictures and videos of a template are chosen
 * for display. The first table covers the sample photos of a template, the second the media of a
 * whole message.
 */
import { expect, test } from 'vitest'
import { parseMessage } from '../../model/message/parseMessage'
import { templateMedia } from '../../model/message/templateMedia'
import { TemplateListItemModel } from '../../model/template/TemplateListItemModel'
import { testMessage } from '../../model/testing/testMessage'
import { getSamplePhotos } from './remix'

/**
 * Without `required`, the photo counts as required: only "False" drops it, so photo 3 stays in the
 * first case.
 */
const reference = (name: string, required?: string) => ({ uri: `http://a/${name}`, required })

test.each([
  [
    'skips optional photos',
    [reference('1', 'True'), reference('2', 'False'), reference('3')],
    ['http://a/1', 'http://a/3'],
  ],
  ['returns none if all are optional', [reference('1', 'False')], []],
  ['falls back to the thumbnail', [{ thumbnail_uri: 'http://a/small' }], ['http://a/small']],
])('sample photos of a template: %s', (_, references, expected) => {
  const json = { id: '1', workflow_code: 'generate_video', video_params: { references } }
  expect(getSamplePhotos(TemplateListItemModel.fromJson(json))).toEqual(expected)
})

/**
 * The order matters. A video template uses the first entry, with its first frame as the image,
 * while an image template has to pass over the video and take the second.
 */
const data = [
  { type: 'video', uri: 'http://a/video', first_frame: 'http://a/frame' },
  { type: 'image', uri: 'http://a/image' },
]
const sharedTemplate = (workflow_code: string) => ({
  notification_type: 'user_share_filters',
  payload: { template_dict: { id: '1', workflow_code, output: { data } } },
})

test.each([
  [
    'the generated image instead of the sample',
    { payload: { output_params: { generated_images: [{ result: { uri: 'http://a/generated' } }] } } },
    { imageUrl: 'http://a/generated', uri: 'http://a/generated' },
  ],
  [
    'the sample video',
    sharedTemplate('generate_video'),
    { imageUrl: 'http://a/frame', videoUrl: 'http://a/video' },
  ],
  [
    'no sample video for a template that generates images',
    sharedTemplate('generate_image'),
    { imageUrl: 'http://a/image' },
  ],
  ['nothing', {}, { imageUrl: '', uri: undefined }],
])('shows %s', (_, payload, expected) => {
  // The case's fields are spread last, so they add to the template message or override it.
  // `toMatchObject` compares only the listed fields.
  const message = parseMessage(testMessage({ content_type: 8, message_type: 7, ...payload }))!
  expect(templateMedia(message)).toMatchObject(expected)
})
