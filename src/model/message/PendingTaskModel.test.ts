/*
 * Runs messages through `parseMessage` and `pendingTasks` to check that both sources of tasks give
 * the same models and that unusable input gives an empty list.
 */
import { expect, test } from 'vitest'
import { testMessage } from '../testing/testMessage'
import { pendingTasks } from './PendingTaskModel'
import { parseMessage } from './parseMessage'

const tasksIn = (payload: object) =>
  pendingTasks(parseMessage(testMessage({ message_type: 4, content_type: 1, ...payload }))!)
/**
 * The second index isn't numeric, so it is expected as undefined, while '1' becomes the number 1.
 */
const [book, paint] = [
  { item_index: '1', title: 'Book', content: 'Find a venue' },
  { item_index: 'first', title: 'Paint' },
]

test('reads the tasks of a summary, new ones first, and those of a list of pending tasks', () => {
  const summary = { add_task_items: [book], update_task_items: [paint] }
  // `toEqual` ignores undefined properties, so the missing `content` of Paint needs no mention.
  const expected = [
    { itemIndex: 1, title: 'Book', content: 'Find a venue' },
    { itemIndex: undefined, title: 'Paint' },
  ]
  expect(tasksIn({ assistant_action_type: 3, content: JSON.stringify(summary) })).toEqual(expected)
  const list = { task_items: JSON.stringify([book, paint]) }
  const translation = { key: 'view_pending_tasks', variables: list }
  expect(tasksIn({ assistant_action_type: 12, translation })).toEqual(expected)
})

// In the third case, the task in `content` is ignored because `variables` exists, even though it
// is empty.
test.each([
  { assistant_action_type: 3, content: 'no JSON' },
  { assistant_action_type: 3, content: '{"add_task_items":{"a":1},"update_task_items":[7,null]}' },
  { assistant_action_type: 12, translation: { variables: {} }, content: '{"add_task_items":[{}]}' },
  { assistant_action_type: 12, translation: { variables: { task_items: '[' } } },
])('finds no tasks in %j', (payload) => expect(tasksIn(payload)).toEqual([]))
