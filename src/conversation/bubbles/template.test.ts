import { expect, test } from 'vitest'
import { parseMessage } from '../../model/message/parseMessage'
import { templateMedia } from '../../model/message/templateMedia'
import { TemplateListItemModel } from '../../model/template/TemplateListItemModel'
import { testMessage } from '../../model/testing/testMessage'
import { getSamplePhotos } from './remix'

const place = (name: string, required?: string) => ({ uri: `http://a/${name}`, required })

test.each([
  [
    'those that are not optional',
    [place('1', 'True'), place('2', 'False'), place('3')],
    ['http://a/1', 'http://a/3'],
  ],
  ['none when all are optional', [place('1', 'False')], []],
  ['the small picture for want of the large one', [{ thumbnail_uri: 'http://a/small' }], ['http://a/small']],
])('a template asks for %s', (_, references, expected) => {
  const json = { id: '1', workflow_code: 'generate_video', video_params: { references } }
  expect(getSamplePhotos(TemplateListItemModel.fromJson(json))).toEqual(expected)
})

const data = [
  { type: 'video', uri: 'http://a/film', first_frame: 'http://a/frame' },
  { type: 'image', uri: 'http://a/picture' },
]
const shared = (workflow_code: string) => ({
  notification_type: 'user_share_filters',
  payload: { template_dict: { id: '1', workflow_code, output: { data } } },
})

test.each([
  [
    'what was made before the sample',
    { payload: { output_params: { generated_images: [{ result: { uri: 'http://a/made' } }] } } },
    { imageUrl: 'http://a/made', uri: 'http://a/made' },
  ],
  ['the sample film', shared('generate_video'), { imageUrl: 'http://a/frame', videoUrl: 'http://a/film' }],
  ['no film where only pictures are made', shared('generate_image'), { imageUrl: 'http://a/picture' }],
  ['nothing', {}, { imageUrl: '', uri: undefined }],
])('shows %s', (_, payload, expected) => {
  const message = parseMessage(testMessage({ content_type: 8, message_type: 7, ...payload }))!
  expect(templateMedia(message)).toMatchObject(expected)
})
