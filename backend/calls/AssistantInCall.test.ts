import { expect, test } from 'vitest'
import type { Backend } from '../Backend'
import type { Group } from '../groups/Groups'
import { AssistantInCall } from './AssistantInCall'

const group = { id: '1', assistant: { nickname: 'Al (D.)' } } as Group
const person = { id: 'ana', username: 'Ana', avatar_url: '' }

test.each([
  [['Zorvi, draw a cat'], { kind: 'picture', topic: 'a cat' }, ''],
  [['Zorvi, make slides', 'Zorvi, volcanoes'], { kind: 'slides', topic: 'volcanoes' }, ''],
  [['Zorvi, make slides', 'Zorvi, make slides'], undefined, undefined],
  [['Zorvi, don’t draw a cat'], undefined, undefined],
  [['Zorvi, our cat is so cute', 'Zorvi, draw'], { kind: 'picture', topic: '' }, 'our cat is so cute'],
  [['Zorvi, dessinez-nous un chat'], { kind: 'picture', topic: 'un chat' }, ''],
  [['al (d.), find a restaurant'], { kind: 'search', topic: 'a restaurant' }, ''],
  [['Real (d.) people draw a cat'], undefined, undefined],
])('in a call %j brings %j', async (said, wish, subject) => {
  const wishes: unknown[] = []
  const backend = {
    settings: { isHurried: true },
    groupMessages: { post() {} },
    fulfilWish: (...[, , wish, , subject]: Parameters<Backend['fulfilWish']>) => wishes.push(wish, subject),
  }
  const assistant = new AssistantInCall(backend as unknown as Backend, () => {})
  for (const text of said) await assistant.hear({ group, person, text, isAlone: false })
  expect(wishes).toEqual(wish ? [wish, subject] : [])
})
