import { expect, test, vi } from 'vitest'
import type { Backend } from '../Backend'
import type { Group } from '../groups/Groups'
import type { MessagePayload } from '../groups/MessagePayload'
import { AssistantInCall } from './AssistantInCall'

const speaker = { id: 'ana', username: 'Ana', avatar_url: '' }

const catPicture = { kind: 'picture', topic: 'a cat' }

test.each([
  ['Al (D.)', ['Zorvi, draw a cat'], catPicture],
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
  ['Will', ['Will, draw a cat'], catPicture],
  ['Will', ['will draw a cat'], catPicture],
  ['Will', ['Will you draw a cat for me, Ben?', 'I will draw a cat', 'Draw a cat']],
])('the assistant named %s hears %j and starts the task %j', async (nickname, utterances, task?: object) => {
  const { startedTasks, say } = startAssistant(nickname)
  for (const text of utterances) await say(text)
  expect(startedTasks).toEqual(task ? [task] : [])
})

test('asks before it starts a task without being addressed by name, and starts after a yes', async () => {
  const { startedTasks, say } = startAssistant('Zorvi', true)
  await say('Draw a cat')
  expect(startedTasks).toEqual([])
  await say('yes please')
  expect(startedTasks).toEqual([catPicture])
})

test('speaks a short answer at once, and posts it once the question has appeared in the chat', async () => {
  vi.useFakeTimers()
  const { log, say } = startAssistant('Zorvi', true, false)
  void say('Hello, can you hear me?')
  await vi.advanceTimersByTimeAsync(1200)
  expect(log).toEqual(['said: Loud and clear, Ana!'])
  await vi.advanceTimersByTimeAsync(400)
  expect(log).toEqual(['said: Loud and clear, Ana!', 'written: Loud and clear, Ana!'])
  vi.useRealTimers()
})

function startAssistant(nickname: string, isAloneWithAssistant = false, skipsDelays = true) {
  const startedTasks: unknown[] = []
  const log: string[] = []
  const backend = {
    settings: { skipsDelays },
    groupMessages: { post: (_: Group, { content }: MessagePayload) => log.push(`written: ${content}`) },
    startAssistantTask: (...[, , task]: Parameters<Backend['startAssistantTask']>) => startedTasks.push(task),
  }
  const assistant = new AssistantInCall(backend as unknown as Backend, (_, text, { isFinal }) => {
    if (isFinal) log.push(`said: ${text}`)
  })
  const group = { id: '1', assistant: { nickname } } as Group
  return {
    startedTasks,
    log,
    say: (text: string) => assistant.handleSpeech({ group, speaker, text, isAloneWithAssistant }),
  }
}
