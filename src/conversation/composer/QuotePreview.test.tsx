/*
 * Renders QuotePreview to static HTML for many kinds of messages and compares a condensed form of
 * the result. The helpers build the raw message fields, GroupChatMessageModel interprets them, and
 * what remains of the markup is picture names in brackets followed by the text.
 */
import { renderToStaticMarkup } from 'react-dom/server'
import { beforeAll, expect, test, vi } from 'vitest'
import { S } from '../../l10n/S'
import { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { MessageFields } from '../../model/message/MessageFields'
import { QuotePreview } from './QuotePreview'

// Imports are evaluated before this line, so the stub only reaches code that reads `location`
// later, such as while rendering.
vi.stubGlobal('location', { href: 'https://zorvi.test/' })

/**
 * The content is itself JSON text, so a case that spreads this and sets its own `content` replaces
 * mode, type and link together.
 */
const product = (mode: number, vtype?: string): MessageFields => ({
  assistant_action_type: 8,
  content_type: 2,
  content: JSON.stringify({ mode, vtype, link_url: 'made' }),
})
/**
 * In the cases below, type 1 leads to the image placeholder and type 2 to the video placeholder.
 */
const attachment = (attachment_type: number) => [{ attachment_url: 'https://file', attachment_type }]
/**
 * `output` is the key under which the result is stored. With "generated_videos", the preview gets
 * the video placeholder and the video icon.
 */
const template = (output: string): MessageFields =>
  ({
    assistant_action_type: 19,
    content_type: 8,
    payload: {
      template_dict: { name: 'Claymation' },
      output_params: { [output]: [{ result: { uri: 'a' } }] },
    },
  }) as unknown as MessageFields

// The fallback title "Research" is a localized string, so the language has to be loaded before the
// first rendering.
beforeAll(() => S.load('en'))

test.each<[string, MessageFields, string]>([
  ['a text', { content_type: 1, content: 'Hello\nthere' }, 'Hello\nthere'],
  [
    'an answer by the assistant',
    { content: '# Dinner\n\nHow about **pasta**?', sender_user: { id: '0' } },
    'Dinner How about pasta?',
  ],
  ['a forwarded answer', { content: '**Yes**', message_type: 8, assistant_action_type: 1 }, 'Yes'],
  ['a forwarded text', { content: '**Yes**', message_type: 8 }, '**Yes**'],
  ['a list of tasks', { content: '{"add_task_items":[{"content":"A"},{"content":"B"}]}' }, 'A；B'],
  ['a report without a title', product(6), '[groupChat_icon_report]Research'],
  ['slides', { ...product(3), payload: { title: 'Lisbon' } }, '[icon_slides]Lisbon'],
  ['a generated image', product(4, 'image'), '[reply_image_placeholder]'],
  ['a generated video', product(4, 'video'), '[reply_video_placeholder][ic_design_video]'],
  ['a generated report that is quoted as text', { ...product(6), content_type: 1, content: 'Done' }, 'Done'],
  ['a photo', { content_type: 2, attachments: attachment(1) }, '[reply_image_placeholder]'],
  ['an audio file', { content_type: 2, attachments: attachment(2) }, '[reply_video_placeholder]'],
  [
    'a photo with a text',
    { content_type: 3, content: 'Look', attachments: attachment(1) },
    '[reply_image_placeholder]Look',
  ],
  ['news without an image', { content_type: 5, content: 'News' }, '[template_list_image_placeholder]News'],
  [
    'a shared template',
    { content_type: 8, payload: { template_name: 'Golden hour' } },
    '[reply_image_placeholder]Golden hour',
  ],
  [
    'a video made with a template',
    template('generated_videos'),
    '[reply_video_placeholder][ic_design_video]Claymation',
  ],
])('%s → $2', (_, fields, expected) => {
  const html = renderToStaticMarkup(<QuotePreview message={new GroupChatMessageModel(fields)} />)
  // Pictures have to be replaced before the tags are stripped, or they would vanish with them. An
  // `<img>` for /pictures/icon_slides.svg followed by a span with "Lisbon" becomes
  // "[icon_slides]Lisbon".
  const shown = html.replace(/<img[^>]*\/pictures\/(\w+)\.svg[^>]*>/g, '[$1]').replace(/<[^>]*>/g, '')
  expect(shown).toBe(expected)
})
