import { ben, me, photo, say, zorvi } from './messages'

const file = (name: string) => new URL(`/files/games/${name}`, location.href).href
const voice = { uri: file('door.mp3'), duration: 2 }
const told = { payload: { event_key: 'tencent_game_message' }, voice }
const notice = (notification_type: string, more: object = {}) =>
  say(zorvi, '', { message_type: 3, notification_type, ...more })
const made = (type: string, uri: string, more: object = {}) =>
  notice('game_aigc_generated', {
    output_params: { type, uri: file(uri), thumbnail_uri: file(uri), width: 720, height: 1560, ...more },
  })
const joined = (key: string) => ({
  translation: { key, variables: { username: 'Ben', user_avatar_url: ben.avatar_url } },
})
const film = { width: 540, height: 960, first_frame: file('the-light.webp'), video_status: true }

/** What only the room of a game shows, by what it is. */
export const gameMessages: Record<string, Record<string, unknown>[]> = {
  'The story': [
    say(zorvi, 'The lamp of the lighthouse has gone out, and a ship is on its way.', {
      message_type: 3,
      notification_type: 'game_introduction',
      voice,
    }),
    say(zorvi, 'Chapter 1 · The Dark Lamp\nGrey Point, eleven at night.', {
      message_type: 3,
      notification_type: 'chapter_introduction',
    }),
    say(zorvi, 'Your boat scrapes along the landing stage. The door **bangs** in the wind.', {
      notification_type: 'game_narrator',
      ...told,
    }),
    say(zorvi, 'You’re the help? Good.', {
      sender_npc: { id: 'edda', name: 'Edda, the keeper', avatar: file('face-edda.webp') },
      ...told,
    }),
    say(me, 'Take the storm lantern'),
    say(zorvi, 'Somebody knocks, three times.', { message_type: 3, notification_type: 'npc_hook' }),
  ],
  'Made for the story': [
    notice('game_aigc_generated_start'),
    made('image', 'two-lamps.webp'),
    made('first_frame_image', 'the-light.webp', { video_status: false }),
    made('video', 'the-light.mp4', film),
  ],
  'What players show': [
    say(ben, '', { content_type: 2, attachments: [photo('city.webp')] }),
    say(me, 'Which one?', {
      content_type: 3,
      attachments: ['city.webp', 'mountains.webp', 'sunrise.webp'].map(photo),
    }),
  ],
  'Questions and notices': [
    notice('invite_message'),
    notice('set_profile'),
    notice('game_aigc_insufficient_credits'),
    notice('add_members_self', joined('add_members_self')),
    notice('quit_group', joined('quit_game_group')),
  ],
}

const game = {
  game_id: 'grey-point',
  game_name: 'The Light at Grey Point',
  game_intro: 'The lamp of the lighthouse has gone out, and a ship is on its way.',
  game_share_image: file('grey-point.webp'),
  game_active_value: 12_840,
}
const card = (game_status: number) =>
  say(ben, game.game_name, {
    message_type: 10,
    game_info: {
      game,
      game_status,
      game_member_count: 2,
      game_members_info: [ben, me].map(({ id, ...person }) => ({ user_id: id, ...person })),
    },
  })

/** In the group in which somebody has started it. */
export const gameCards = { 'Games that are played': [card(1), card(2)] }
