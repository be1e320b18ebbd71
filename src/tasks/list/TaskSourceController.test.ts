/*
 * Checks how the controller merges a new list into the one shown, with each item written as its id
 * and flags.
 */
import { expect, test } from 'vitest'
import { TaskSourceController } from './TaskSourceController'

const itemTexts = ({ items }: TaskSourceController) =>
  items.map(({ task_id, is_expand, isFinished }) =>
    [task_id, is_expand && 'open', isFinished && 'done'].filter(Boolean).join(' '),
  )

test('keeps finished tasks below the running ones, and expanded cards expanded', () => {
  const [a, b, c, d] = ['a', 'b', 'c', 'd'].map((task_id) => ({ task_id }))
  const list = new TaskSourceController({ process_list: [a!, b!], stencil_list: [c!] })
  list.toggleExpanded(0)
  list.toggleExpanded(1)
  // Only indexes 0 to 2 exist, so this changes nothing.
  list.toggleExpanded(7)
  list.replaceList({ process_list: [d!, b!], timezone: 'UTC' })
  expect(itemTexts(list)).toEqual(['d', 'b open', 'a open done', 'c done'])

  // Listed again, a runs again but stays open; d and b move below it in their previous order.
  list.replaceList({ process_list: [a!] })
  expect(itemTexts(list)).toEqual(['a open', 'd done', 'b open done', 'c done'])
})
