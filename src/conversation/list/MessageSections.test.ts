import { observable, runInAction } from 'mobx'
import { expect, test } from 'vitest'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { MessageSections } from './MessageSections'

const named = (name: string) => ({ name }) as unknown as GroupChatMessageModel
const page = (name: string, length: number) => Array.from({ length }, (_, index) => named(`${name}${index}`))

test('a change leaves all sections alone but its own', () => {
  const list = observable.array(page('a', 25), { deep: false })
  const sections = new MessageSections(() => list)
  const changes: [string, () => void, number][] = [
    ['a message arrives', () => list.unshift(named('new')), 2],
    ['older ones are loaded', () => list.push(...page('older', 50)), 3],
    ['one in the middle is recalled', () => list.splice(30, 1), 7],
    ['one comes in before others', () => list.splice(3, 0, named('late')), 7],
    ['older ones than a chapter holds', () => list.push(...page('oldest', 200)), 9],
    ['several in the middle', () => list.splice(100, 0, ...page('found', 60)), 30],
    ['several at once', () => list.unshift(...page('many', 12)), 7],
  ]
  for (const [name, change, kept] of changes) {
    const before = sections.allSections
    runInAction(change)
    const after = sections.allSections

    expect(after.flatMap(({ messages }) => messages).reverse(), name).toEqual([...list])
    expect(after.filter((section) => before.includes(section)).length, name).toBeGreaterThanOrEqual(kept)
    expect(new Set(after.map(({ key }) => key)).size, name).toBe(after.length)
    const { sectionGroups } = sections
    expect(
      sectionGroups.flatMap((chapter) => chapter.sections),
      name,
    ).toEqual(after)
    expect(new Set(sectionGroups.map(({ key }) => key)).size, name).toBe(sectionGroups.length)
  }
})
