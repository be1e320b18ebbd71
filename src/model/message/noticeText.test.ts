/*
 * Builds `GroupChatMessageModel` objects from a translation key with its variables and checks the
 * sentence that `content` gives. One table runs through notices in English, a second test covers
 * the multi-line quota notice, and the last repeats the check in Spanish. All of them share the
 * signed-in user and the loaded language, so the test that switches to Spanish comes last.
 */
import { beforeAll, expect, test } from 'vitest'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { S } from '../../l10n/S'
import { GroupChatMessageModel } from './GroupChatMessageModel'

// The signed-in id decides between "You …" and a name: rows whose `dto_user_id` is 'ana' count as
// the reader's own.
beforeAll(async () => {
  signInTestUser('ana')
  await S.load('en')
})

/**
 * A list of names is joined with a bare comma, hence "Cy,Di" in the expected sentence.
 */
const names = { user_names: ['Cy', 'Di'] }

test.each([
  ['message_recall', { dto_user_id: 'ana', user_name: 'Ana' }, 'You recalled a message.'],
  ['message_recall', { dto_user_id: 'ben', user_name: 'Ben' }, 'Ben recalled a message.'],
  ['message_recall', { dto_user_id: 'ben' }, 'raw'],
  ['group_renamed', { username: 'Ben', new_name: 'Trip' }, '"Ben" changed the group name to "Trip".'],
  ['add_members', { dto_user_id: 'ana', ...names }, 'You invited "Cy,Di" to join the group chat.'],
  ['add_members', { user_name: 'Ben', user_names: 'Cy' }, 'Ben invited "Cy" to join the group chat.'],
  ['add_members', { user_name: 'Ben' }, 'raw'],
  ['add_members_self', { username: 'Ben', jointype: 'qr_code' }, 'Ben joined the group via QR Code'],
  ['add_members_self', { user_name: 'Ben', jointype: 'official_group' }, 'Ben joined the group chat.'],
  ['add_members_self', { username: 'Ben', jointype: 'game' }, 'Ben joined the game'],
  ['create_group_success', {}, ' created a group.'],
  ['view_pending_tasks', { total: 3 }, 'There are currently 3 pending tasks:'],
  ['game_start', {}, ''],
  ['quit_group', {}, 'raw'],
  ['constructor', {}, 'raw'],
])('%s with %o reads "%s"', (key, variables, text) => {
  // 'raw' shows that no notice text was found, because the key is unknown or a required variable
  // is missing. The empty text of `game_start` is a result of its own and isn't replaced by 'raw'.
  expect(new GroupChatMessageModel({ content: 'raw', translation: { key, variables } }).content).toBe(text)
})

test('a notice about an exceeded quota lists the tasks and their costs', () => {
  const variables = {
    user_name: 'Ana',
    slides_remaining_count: 0,
    slides_plan_count: 1,
    research_remaining_count: 2,
    research_plan_count: 3,
  }
  const { content } = new GroupChatMessageModel({
    translation: { key: 'task_execution_limit', variables },
    payload: {
      task_items: [
        { item_index: 1, title: 'Deck', plan_count: 1 },
        { item_index: 2, title: 'Study', plan_count: 3 },
      ],
    },
  })
  // A remaining count of 0 must appear as "0" and not be taken for a missing variable.
  expect(content).toMatch(/^User Ana has insufficient quota, slides remaining: 0, /)
  // The first line is the sentence itself; each task follows on a line of its own.
  expect(content.split('\n').slice(1)).toEqual(['1.Deck(cost:1)', '2.Study(cost:3)'])
})

test('a notice about a finished task uses the user’s language and the assistant’s name in the group', async () => {
  await S.load('es')
  const translation = { key: 'complete_task', variables: { username: 'Ana', task_type: 'research' } }
  const { content } = new GroupChatMessageModel({ translation, sender_user: { id: '0', usernick: 'Buddy' } })
  expect(content).toBe('Buddy ayudó a Ana a completar la tarea investigación.')
})
