/*
 * Tests what the assistant says in a call and what it writes to the chat meanwhile. `startCall`
 * sets up a backend with a group and returns `say`, which delivers each utterance twice: as
 * recognized speech and as a chat message with a recording. Much of what is checked follows from
 * this, above all that the two deliveries lead to one answer. Since answers arrive later, the
 * tests wait for them before they compare anything.
 */
import fastify from 'fastify'
import { expect, test, vi } from 'vitest'
import { wasSpokenInCall } from '../../src/model/call/wasSpokenInCall'
import { AttachmentCode } from '../../src/model/message/GroupChatAttachmentsModel'
import { createDemoAccounts } from '../accounts/demoAccounts'
import { Backend } from '../Backend'
import { assistantId } from '../groups/Groups'
import { MessageType } from '../groups/MessagePayload'
import { Store } from '../Store'
import { startAssistant } from './startAssistant'

const ana = '1000000001'

/** Ana's call with the assistant and, unless she is alone with it, a friend. */
function startCall({ isAlone = false, nickname = 'Zorvi' } = {}) {
  const store = new Store()
  const backend = new Backend(fastify(), store, { skipsDelays: true })
  createDemoAccounts(backend)
  store.collection('assistant.addresses').put(ana, 'http://localhost')
  startAssistant(backend)
  const { groups, groupMessages, messaging } = backend
  const { id } = groups.create(ana, 'Friends')
  // Spreads the existing assistant, so that the nickname is all that changes.
  groupMessages.renameAssistant(groups.byId(id)!, { ...groups.byId(id)!.assistant, nickname })
  const group = groups.byId(id)!
  const speaker = groupMessages.userIn(group, ana)
  const spokenTexts: string[] = []
  const unfinishedSubtitles: string[] = []
  const say = (text: string) => {
    // The callback can run several times for one answer. Only a final text counts as spoken, the
    // ones before it are subtitles.
    backend.answerSpeech({ group, speaker, text, isAloneWithAssistant: isAlone }, (answer, isFinal) => {
      ;(isFinal ? spokenTexts : unfinishedSubtitles).push(answer)
    })
    // Her phone also sends it to the chat.
    groupMessages.post(group, {
      sender_user: speaker,
      message_type: MessageType.chat,
      content: text,
      attachments: [{ attachment_type: AttachmentCode.audio, attachment_url: '' }],
    })
  }
  const writtenTexts = () =>
    messaging.allMessages().map((message) => groupMessages.parsePayload(message).content ?? '')
  // Keeps the assistant’s own messages that also count as spoken, so Ana’s recordings don’t get
  // in.
  const answersHeardInCall = () =>
    messaging
      .allMessages()
      .map((message) => groupMessages.parsePayload(message))
      .filter((payload) => payload.sender_user?.id === assistantId && wasSpokenInCall(payload))
      .map(({ content }) => content)
  return { say, spokenTexts, unfinishedSubtitles, writtenTexts, answersHeardInCall, store }
}

// Each row has the call, what Ana says and what she should hear. A string must be the whole
// answer, an expression just has to match. Among friends a question without the name gets no
// answer, while alone with the assistant it does. “Sorvie” stands for a misheard name, and
// “volcanoes” needs none because it replies to a question. “Batman and Robin” has the nickname
// inside the topic, where it has to stay.
test.each([
  [{}, ['Zorvi, how much is 15% of 80?'], ['That’s **12**.']],
  [{}, ['How much is 15% of 80?'], []],
  [{ isAlone: true }, ['How much is 15% of 80?'], ['That’s **12**.']],
  [{ nickname: 'Robin' }, ['Hey Robin, how much is 15% of 80?'], ['That’s **12**.']],
  [
    { nickname: 'Robin' },
    ['My boss wants slides about Batman and Robin', 'Thanks Robin', 'Make a video of it please Robin'],
    [/slides about “\*\*Batman and Robin\*\*”/, 'Anytime, Ana!', /What do you have in mind/],
  ],
  [{ nickname: 'Anna-Lena (D.)' }, ['anna-lena (d.), can you hear me?'], ['Loud and clear, Ana!']],
  [{}, ['Sorvie, make slides', 'volcanoes'], [/What do you have in mind/, /slides about “\*\*volcanoes/]],
  // Without its name, it asks before it spends credits.
  [{ isAlone: true }, ['Draw a cat'], [/image of “\*\*a cat/]],
  [{}, ['Zorvi, research tea (slow)', 'Zorvi, stop'], [/On it!/, 'OK, I’ve stopped.']],
])(
  'in the call %j, it answers %j once, aloud and in the chat, with %j',
  async (call, utterances, answers) => {
    const { say, spokenTexts, writtenTexts, store } = startCall(call)
    for (const [index, text] of utterances.entries()) {
      say(text)
      // The next utterance may reply to this answer, so it has to wait. The minimum covers rows
      // with fewer answers than utterances: with none expected, the wait ends at once.
      await vi.waitFor(() => expect(spokenTexts.length).toBe(Math.min(index + 1, answers.length)))
    }
    // Leaves time for a second or unwanted answer to show up. Without it, the row that expects
    // silence could pass too early.
    await new Promise((resolve) => setTimeout(resolve, 50))
    expect(spokenTexts).toEqual(
      answers.map((answer) => (typeof answer === 'string' ? answer : expect.stringMatching(answer))),
    )
    // Finding a text twice in the chat would mean that both deliveries had been answered.
    for (const text of spokenTexts)
      expect(writtenTexts().filter((written) => written === text)).toHaveLength(1)
    // No question may be left in the collection, even after research has been stopped.
    expect(store.collection('assistant.questions').all()).toEqual([])
  },
)

test('handles a caption of 180,000 characters in under 5 seconds', () => {
  const { say } = startCall()
  // Compiles the word lists.
  say('hello')
  const start = performance.now()
  // “hello ” has 6 characters, and 30,000 of them make 180,000. Nothing is awaited, so the time
  // covers what `say` does before it returns.
  say('hello '.repeat(30_000))
  expect(performance.now() - start).toBeLessThan(5000)
})

// The subtitles end with the first paragraph, while the final text has to contain the later ones
// too.
test('reads a long answer aloud after the subtitles of its first paragraph', async () => {
  const { say, spokenTexts, unfinishedSubtitles } = startCall()
  say('Zorvi, make a packing list')
  await vi.waitFor(() => expect(spokenTexts).toEqual([expect.stringContaining('\n\nRoll your clothes')]))
  expect(unfinishedSubtitles.at(-1)).toBe('A **packing list** for four days with just a carry-on:')
})

// Checks the condition and not a notification: the answer’s message in the chat has to count as
// spoken for `wasSpokenInCall`.
test('users in the call aren’t notified of an answer that they have heard', async () => {
  const { say, spokenTexts, answersHeardInCall } = startCall()
  say('Zorvi, how much is 15% of 80?')
  await vi.waitFor(() => expect(spokenTexts).toHaveLength(1))
  expect(answersHeardInCall()).toContain(spokenTexts[0])
})
