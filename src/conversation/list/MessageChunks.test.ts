import { observable, runInAction } from 'mobx'
import { expect, test } from 'vitest'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { MessageChunks } from './MessageChunks'

const createMessage = (name: string) => ({ name }) as unknown as GroupChatMessageModel
const page = (name: string, length: number) =>
  Array.from({ length }, (_, index) => createMessage(`${name}${index}`))

test('a change replaces only the chunks it affects', () => {
  const list = observable.array(page('a', 25), { deep: false })
  const chunks = new MessageChunks(() => list)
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
    const before = chunks.allChunks
    runInAction(change)
    const after = chunks.allChunks

    expect(after.flatMap(({ messages }) => messages).reverse(), name).toEqual([...list])
    expect(after.filter((chunk) => before.includes(chunk)).length, name).toBeGreaterThanOrEqual(minUnchanged)
    expect(new Set(after.map(({ key }) => key)).size, name).toBe(after.length)
    const { chunkGroups } = chunks
    expect(
      chunkGroups.flatMap((group) => group.chunks),
      name,
    ).toEqual(after)
    expect(new Set(chunkGroups.map(({ key }) => key)).size, name).toBe(chunkGroups.length)
  }
})
