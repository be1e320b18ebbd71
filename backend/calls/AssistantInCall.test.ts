import { expect, test, vi } from 'vitest'
import type { Backend } from '../Backend'
import type { Group } from '../groups/Groups'
import type { MessagePayload } from '../groups/MessagePayload'
import { AssistantInCall } from './AssistantInCall'

const person = { id: 'ana', username: 'Ana', avatar_url: '' }

const cat = { kind: 'picture', topic: 'a cat' }

test.each([
  ['Al (D.)', ['Zorvi, draw a cat'], cat],
  ['Al (D.)', ['Zorvi, make slides', 'Zorvi, volcanoes', 'yes'], { kind: 'slides', topic: 'volcanoes' }],
  ['Al (D.)', ['Zorvi, make slides', 'volcanoes']],
  ['Al (D.)', ['Zorvi, search', 'volcanoes'], { kind: 'search', topic: 'volcanoes' }],
  ['Al (D.)', ['Zorvi, make slides', 'Zorvi, make slides']],
  ['Al (D.)', ['Zorvi, don’t draw a cat']],
  [
    'Al (D.)',
    ['Zorvi, our cat is so cute', 'Zorvi, draw it', 'yes please'],
    { kind: 'picture', topic: 'our cat is so cute' },
  ],
  ['Al (D.)', ['Zorvi, dessinez-nous un chat'], { kind: 'picture', topic: 'un chat' }],
  ['Al (D.)', ['al (d.), find a restaurant'], { kind: 'search', topic: 'a restaurant' }],
  ['Al (D.)', ['Real (d.) people draw a cat']],
  ['Will', ['Will, draw a cat'], cat],
  ['Will', ['will draw a cat'], cat],
  ['Will', ['Will you draw a cat for me, Ben?', 'I will draw a cat', 'Draw a cat']],
])('the assistant as %s in a call: %j brings %j', async (nickname, said, wish?: object) => {
  const { wishes, hear } = startAssistant(nickname)
  for (const text of said) await hear(text)
  expect(wishes).toEqual(wish ? [wish] : [])
})

test('an order that nobody may have meant for it is carried out once they say yes', async () => {
  const { wishes, hear } = startAssistant('Zorvi', true)
  await hear('Draw a cat')
  expect(wishes).toEqual([])
  await hear('yes please')
  expect(wishes).toEqual([cat])
})

test('a short answer is said at once, and written when its question stands in the chat', async () => {
  vi.useFakeTimers()
  const { told, hear } = startAssistant('Zorvi', true, false)
  void hear('Hello, can you hear me?')
  await vi.advanceTimersByTimeAsync(1200)
  expect(told).toEqual(['said: Loud and clear, Ana!'])
  await vi.advanceTimersByTimeAsync(400)
  expect(told).toEqual(['said: Loud and clear, Ana!', 'written: Loud and clear, Ana!'])
  vi.useRealTimers()
})

function startAssistant(nickname: string, isAloneWithAssistant = false, skipsDelays = true) {
  const wishes: unknown[] = []
  const told: string[] = []
  const backend = {
    settings: { skipsDelays },
    groupMessages: { post: (_: Group, { content }: MessagePayload) => told.push(`written: ${content}`) },
    startAssistantTask: (...[, , wish]: Parameters<Backend['startAssistantTask']>) => wishes.push(wish),
  }
  const assistant = new AssistantInCall(backend as unknown as Backend, (_, text, isFinal) => {
    if (isFinal) told.push(`said: ${text}`)
  })
  const group = { id: '1', assistant: { nickname } } as Group
  return {
    wishes,
    told,
    hear: (text: string) => assistant.handleSpeech({ group, person, text, isAloneWithAssistant }),
  }
}
