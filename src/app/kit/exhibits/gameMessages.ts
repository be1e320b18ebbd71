/*
 * Builds sample payloads for messages in games and for the cards that announce a game in a group.
 * The helpers extend messagePayload with the fields of notices, generated media and membership
 * changes, and the two exported tables group the results under headings. Everything is built once,
 * when the module loads, and the file URLs depend on the page's address at that moment.
 */
import { ben, me, messagePayload, photoAttachment, zorvi } from './messages'

const gameFileUrl = (name: string) => new URL(`/files/games/${name}`, location.href).href
const voice = { uri: gameFileUrl('door.mp3'), duration: 2 }
/**
 * Shared by the narrator and the character. Neither sets message_type, so both keep the 4 that
 * messagePayload gives to zorvi.
 */
const narrationFields = { payload: { event_key: 'tencent_game_message' }, voice }
/**
 * The extra fields are spread last and can therefore replace message_type or notification_type
 * too.
 */
const noticeMessage = (notification_type: string, extraFields: object = {}) =>
  messagePayload(zorvi, '', { message_type: 3, notification_type, ...extraFields })
/**
 * Extra fields land inside output_params, not on the message itself. They come after the defaults,
 * so a video with videoFields is 540 by 960 instead of 720 by 1560. The thumbnail has the same URL
 * as the file.
 */
const generatedMedia = (type: string, uri: string, extraFields: object = {}) =>
  noticeMessage('game_aigc_generated', {
    output_params: {
      type,
      uri: gameFileUrl(uri),
      thumbnail_uri: gameFileUrl(uri),
      width: 720,
      height: 1560,
      ...extraFields,
    },
  })
/**
 * The translation key is passed separately because it can differ from the notification type:
 * 'quit_group' is sent with the key 'quit_game_group'.
 */
const membershipFields = (key: string) => ({
  translation: { key, variables: { username: 'Ben', user_avatar_url: ben.avatar_url } },
})
const videoFields = {
  width: 540,
  height: 960,
  first_frame: gameFileUrl('the-light.webp'),
  video_status: true,
}

/** Messages that only appear in games, by category. */
export const gameMessages: Record<string, Record<string, unknown>[]> = {
  'The story': [
    messagePayload(zorvi, 'The lamp of the lighthouse has gone out, and a ship is on its way.', {
      message_type: 3,
      notification_type: 'game_introduction',
      voice,
    }),
    messagePayload(zorvi, 'Chapter 1 · The Dark Lamp\nGrey Point, eleven at night.', {
      message_type: 3,
      notification_type: 'chapter_introduction',
    }),
    messagePayload(zorvi, 'Your boat scrapes along the landing stage. The door **bangs** in the wind.', {
      notification_type: 'game_narrator',
      ...narrationFields,
    }),
    messagePayload(zorvi, 'You’re the help? Good.', {
      sender_npc: { id: 'edda', name: 'Edda, the keeper', avatar: gameFileUrl('face-edda.webp') },
      ...narrationFields,
    }),
    messagePayload(me, 'Take the storm lantern'),
    messagePayload(zorvi, 'Somebody knocks, three times.', {
      message_type: 3,
      notification_type: 'npc_hook',
    }),
  ],
  'Generated for the story': [
    noticeMessage('game_aigc_generated_start'),
    generatedMedia('image', 'two-lamps.webp'),
    generatedMedia('first_frame_image', 'the-light.webp', { video_status: false }),
    generatedMedia('video', 'the-light.mp4', videoFields),
  ],
  'Photos by players': [
    messagePayload(ben, '', { content_type: 2, attachments: [photoAttachment('city.webp')] }),
    messagePayload(me, 'Which one?', {
      content_type: 3,
      attachments: ['city.webp', 'mountains.webp', 'sunrise.webp'].map(photoAttachment),
    }),
  ],
  'Questions and notices': [
    noticeMessage('invite_message'),
    noticeMessage('set_profile'),
    noticeMessage('game_aigc_insufficient_credits'),
    noticeMessage('add_members_self', membershipFields('add_members_self')),
    noticeMessage('quit_group', membershipFields('quit_game_group')),
  ],
}

const game = {
  game_id: 'grey-point',
  game_name: 'The Light at Grey Point',
  game_intro: 'The lamp of the lighthouse has gone out, and a ship is on its way.',
  game_share_image: gameFileUrl('grey-point.webp'),
  game_active_value: 12_840,
}
/**
 * Players are listed with user_id in place of id, so ben becomes { user_id: '1000000002',
 * username: 'Ben', avatar_url: … }. The member count is written by hand and has to match the two
 * people in the list.
 */
const gameCard = (game_status: number) =>
  messagePayload(ben, game.game_name, {
    message_type: 10,
    game_info: {
      game,
      game_status,
      game_member_count: 2,
      game_members_info: [ben, me].map(({ id, ...person }) => ({ user_id: id, ...person })),
    },
  })

/** A running and a finished game, as shown in the group where they were started. */
export const gameCards = { 'Game cards': [gameCard(1), gameCard(2)] }
