/*
 * Checks that sections derived from a changing message list are reused wherever a change doesn't
 * touch them. One observable list goes through a series of edits, and after each the sections are
 * compared with the previous ones and with the list.
 */
import { observable, runInAction } from 'mobx'
import { expect, test } from 'vitest'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { MessageSections } from './MessageSections'

const createMessage = (name: string) => ({ name }) as unknown as GroupChatMessageModel
const page = (name: string, length: number) =>
  Array.from({ length }, (_, index) => createMessage(`${name}${index}`))

test('a change replaces only the sections it affects', () => {
  const list = observable.array(page('a', 25), { deep: false })
  const sections = new MessageSections(() => list)
  // The steps build on each other: the list grows from 25 to 26 and 76 messages, then the recall
  // leaves 75. Each number is the minimum of sections that must survive.
  const changes: [string, () => void, number][] = [
    ['a message arrives', () => list.unshift(createMessage('new')), 2],
    ['older messages are loaded', () => list.push(...page('older', 50)), 3],
    ['a message in the middle is recalled', () => list.splice(30, 1), 7],
    ['a message is inserted before newer ones', () => list.splice(3, 0, createMessage('late')), 7],
    ['more older messages than fit into a group are loaded', () => list.push(...page('oldest', 200)), 9],
    ['several messages are inserted in the middle', () => list.splice(100, 0, ...page('found', 60)), 30],
    ['several messages arrive at once', () => list.unshift(...page('many', 12)), 7],
  ]
  for (const [name, change, minUnchanged] of changes) {
    const before = sections.allSections
    runInAction(change)
    const after = sections.allSections

    // The list starts with the newest message, the sections with the oldest.
    expect(after.flatMap(({ messages }) => messages).reverse(), name).toEqual([...list])
    // `includes` compares by identity, so a rebuilt section with equal content counts as replaced.
    expect(after.filter((section) => before.includes(section)).length, name).toBeGreaterThanOrEqual(
      minUnchanged,
    )
    expect(new Set(after.map(({ key }) => key)).size, name).toBe(after.length)
    const { sectionGroups } = sections
    // Groups must hold the same sections in the same order, without gaps or repeats.
    expect(
      sectionGroups.flatMap((group) => group.sections),
      name,
    ).toEqual(after)
    expect(new Set(sectionGroups.map(({ key }) => key)).size, name).toBe(sectionGroups.length)
  }
})
