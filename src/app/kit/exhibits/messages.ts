/*
 * Builds sample chat messages in the form of back-end payloads, grouped by category, and exports
 * the people and helpers that other samples reuse. All messages go through messagePayload,
 * directly or by way of assistantProduct and sharedMessage, which add the fields of their kind.
 * The samples are built once, when the module loads, so the user id, the timestamps and the base
 * address of the file URLs are those of that moment.
 */
import { currentUserId } from '../../../core/currentUserId'

/**
 * The id is that of the current user, so messages from this sender count as one's own. It is read
 * only once and doesn't follow a later change of user.
 */
export const me = { id: currentUserId(), username: 'Ana' }
export const ben = { id: '1000000002', username: 'Ben', avatar_url: '/files/ready/ben.svg' }
/**
 * messagePayload recognises the assistant by this very object, so pass it on as it is. A copy with
 * the same id would be treated as a person.
 */
export const zorvi = { id: '0', username: 'Zorvi' }
const assistantFileUrl = (name: string) => new URL(`/files/assistant/${name}`, location.href).href

/**
 * Starts from a plain text message, of type 4 for the assistant and type 1 for anybody else. The
 * extra fields are spread last and can replace every default, including the sender. The merge is
 * shallow: a given payload or attachments value replaces the earlier one as a whole. For example,
 * messagePayload(zorvi, '', { message_type: 3 }) ends up with type 3, not 4.
 */
export const messagePayload = (sender_user: object, content: string, extraFields: object = {}) => ({
  message_type: sender_user === zorvi ? 4 : 1,
  content_type: 1,
  created_at: new Date().toISOString(),
  sender_user,
  content,
  ...extraFields,
})
/**
 * One array shared by many messages, so changing it in place would change the votes of them all.
 */
const votes = [
  { vote_type: '1', count: 3 },
  { vote_type: '0', count: 1 },
]
/**
 * Full picture and thumbnail use the same file. It takes only the name, so it can be passed
 * straight to map, which also supplies an index that is ignored here.
 */
export const photoAttachment = (name: string) => ({
  attachment_type: 1,
  attachment_url: assistantFileUrl(name),
  attachment_thumbail_url: assistantFileUrl(name),
})
/**
 * The order matters, because the single-photo message takes the first entry with slice(0, 1) and
 * the assistant's answer turns all four into image links.
 */
const photoAttachments = ['mountains.webp', 'city.webp', 'lighthouse.webp', 'sunrise.webp'].map(
  photoAttachment,
)

/**
 * The product travels as a JSON string in the message content, and the extra fields go into that
 * JSON. Fields of the message itself, such as votes or another sender, can't be passed this way;
 * the samples below spread the finished message and add them outside. A `cover` belongs inside and
 * `votes` outside, for example.
 */
const assistantProduct = (mode: number, link: string, extraFields: object = {}) =>
  messagePayload(
    zorvi,
    JSON.stringify({
      conversation_id: '1',
      mode,
      title: 'Night trains',
      link_url: assistantFileUrl(link),
      ...extraFields,
    }),
    {
      assistant_action_type: 8,
      content_type: 2,
    },
  )
/**
 * Used twice below, once in a picture made by the assistant and once in a template shared by a
 * person, so an edit here shows in both.
 */
const template = {
  id: 'golden-hour',
  name: 'Golden hour',
  workflow_code: 'generate_image',
  image_params: { references: [{ uri: assistantFileUrl('mountains.webp'), required: 'True' }] },
  output: { data: [{ type: 'image', uri: assistantFileUrl('city.webp') }] },
}
/**
 * Comes from ben with a photo and a summary unless the extra fields say otherwise. The shared
 * template passes its own payload, which drops shareSumary altogether, and the last shared link
 * passes an empty attachments list to appear without a picture.
 */
const sharedMessage = (content_type: number, content: string, extraFields: object = {}) =>
  messagePayload(ben, content, {
    message_type: 7,
    content_type,
    attachments: [photoAttachment('city.webp')],
    payload: {
      shareSumary: 'The city is adding more night trains, and the first ones will run this summer.',
    },
    ...extraFields,
  })

/**
 * The lines start at the margin because a template literal keeps indentation, and four or more
 * leading spaces could turn Markdown text into a code block.
 */
const markdownAnswer = `Happy to! A slow first day that stays close to the flat:

- **13:00** Lunch at a small *tasca* in Alfama
- **15:00** Up to [Miradouro da Graça](https://example.com), ten minutes on foot

Want me to look for a table?`

/**
 * Covers headings, inline styles, nested and numbered lists, a table, a quote, a code block and
 * task items in one message. Backticks are escaped because the text is itself a template literal.
 * The nested items are indented by three spaces, the width of '2. ', which makes them children of
 * the second step. The code inside the fence is only text and never runs.
 */
const allMarkdown = `# The first day
One line of \`code\`, a [link](https://example.com), ~~a mistake~~ and **a lot** of *feeling*.

1. Into ice water for five minutes
2. Peel them
   - under water
   - with patience
3. Leave them **overnight**

| Day | Morning | Evening |
|---|---|---:|
| **1** | Old town on foot | 20:30 |
| **2** | Market and a museum, then nothing | late |

> Somebody always wants a second one.

\`\`\`ts
const eggs = people.map(() => 2).reduce((sum, count) => sum + count)
\`\`\`

- [x] Buy eggs
- [ ] Eat eggs`

/** Every kind of message, by category. */
export const messages: Record<string, Record<string, unknown>[]> = {
  'What people write': [
    messagePayload(ben, 'Who is bringing the good speaker?'),
    messagePayload(me, 'Me! @Ben is banned after last time', { message_type: 5, mention_users: [ben] }),
    messagePayload(ben, '@Ana the flat is this one: https://example.com/flats/alfama, with a roof terrace', {
      message_type: 5,
      mention_users: [me],
      votes,
    }),
    messagePayload(me, 'Sold 🎉', { votes }),
    messagePayload(ben, 'I said this to my phone', { inputType: 1 }),
    messagePayload(me, 'And I to mine', { inputType: 1, votes }),
    messagePayload(me, 'A long story begins with one line. '.repeat(30)),
  ],
  'What the assistant answers': [
    messagePayload(zorvi, markdownAnswer, { votes }),
    messagePayload(zorvi, allMarkdown),
    messagePayload(
      zorvi,
      `Here is what I found about **night trains**:\n\n- They are back\n- *Go early, and go twice*`,
      {
        assistant_action_type: 10,
        payload: {
          image_links: photoAttachments.map(({ attachment_url: url }) => ({ url })),
          web_links: [
            'https://en.wikipedia.org/wiki/Train',
            'https://www.reddit.com/',
            'https://osm.org',
          ].map((url) => ({ title: 'A calm introduction', url })),
        },
      },
    ),
    messagePayload(zorvi, '', { content_type: 9, translation: { key: 'welcome_to_zorvi' } }),
  ],
  Tasks: [
    messagePayload(
      zorvi,
      JSON.stringify({
        add_task_items: [{ item_index: 1, title: 'Book the table', content: 'Saturday at 7 pm, for five' }],
        update_task_items: [
          { item_index: '2', title: 'Make the invitation', content: 'One page with the time' },
        ],
      }),
      { assistant_action_type: 3 },
    ),
    messagePayload(zorvi, '{}', { assistant_action_type: 3 }),
  ],
  'Photos and files': [
    messagePayload(ben, '', { content_type: 2, attachments: photoAttachments.slice(0, 1) }),
    messagePayload(me, 'The best four', { content_type: 3, attachments: photoAttachments, votes }),
    messagePayload(ben, '', {
      content_type: 2,
      attachments: [
        { attachment_type: 3, attachment_url: assistantFileUrl('Figures%202030.xlsx') },
        photoAttachment('gone.webp'),
      ],
      votes,
    }),
  ],
  'What the assistant makes': [
    assistantProduct(6, 'report', { cover: assistantFileUrl('report.webp') }),
    assistantProduct(3, 'slides', { cover: assistantFileUrl('slides.webp') }),
    { ...assistantProduct(6, 'report'), votes },
    assistantProduct(4, 'lighthouse.webp', { vtype: 'image', dimensions: '{"width":1200,"height":800}' }),
    assistantProduct(4, 'film.mp4', { vtype: 'video', dimensions: '{"width":640,"height":360}' }),
    assistantProduct(4, 'gone.mp4', { vtype: 'video', dimensions: '{"width":640,"height":360}' }),
    {
      ...assistantProduct(3, 'slides', { cover: assistantFileUrl('slides.webp') }),
      sender_user: ben,
      message_type: 8,
      votes,
    },
  ],
  Templates: [
    messagePayload(zorvi, '', {
      assistant_action_type: 19,
      payload: {
        template_name: 'Golden hour',
        template_dict: template,
        output_params: {
          generated_images: [
            { result: { uri: assistantFileUrl('mountains.webp'), width: 800, height: 1200 } },
          ],
        },
      },
      votes,
    }),
    sharedMessage(8, '', {
      notification_type: 'user_share_filters',
      payload: { template_name: 'Golden hour', template_dict: template },
    }),
  ],
  'What people share': [
    sharedMessage(5, 'More night trains starting this summer', { votes }),
    sharedMessage(6, 'Night trains, compared'),
    sharedMessage(7, 'Why we should take the night train', { sender_user: me, attachments: [] }),
  ],
  Notices: [
    messagePayload(zorvi, '', {
      message_type: 3,
      translation: { key: 'group_renamed', variables: { username: 'Ben', new_name: 'Lisbon in May' } },
    }),
    messagePayload(zorvi, '', { message_type: 99 }),
  ],
  'Malicious messages': [
    messagePayload(ben, '<img src=x onerror=alert(1)> javascript:alert(1) \u202Etxet sdrawkcab'),
    messagePayload(zorvi, '[a trap](javascript:alert(1)) <script>alert(1)</script> &lt;b&gt;'),
    messagePayload(ben, '😀'.repeat(10_000)),
    messagePayload(ben, 'w'.repeat(1_000_000)),
  ],
}
