// @vitest-environment jsdom
import { act, fireEvent, render } from '@testing-library/react'
import { runInAction } from 'mobx'
import { expect, test, vi } from 'vitest'
import { fakeBackend } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { openTestAgora, testConversation } from '../../im/testing/openTestAgora'
import { S } from '../../l10n/S'
import { SpeechToTextUtils } from '../../voice/SpeechToTextUtils'
import { GameBottomBar } from './GameBottomBar'
import { GameConversation } from './GameConversation'
import { GameRoom } from './GameRoom'

/** Renders a running game's composer and holds its push-to-talk button. */
async function holdToTalk() {
  signInTestUser('ana')
  fakeBackend()
  await S.load('en')
  const { agora } = await openTestAgora([testConversation('7')])
  // Speech recognition is replaced, so the test needs no microphone.
  vi.spyOn(SpeechToTextUtils.instance, 'startContinuousRecognition').mockResolvedValue(true)
  // jsdom has no pointer capture, so a handler that asks for it would throw without this stub.
  HTMLElement.prototype.setPointerCapture = () => {}

  const room = new GameRoom({ groupId: '7', game: undefined })
  const conversation = new GameConversation(agora.getGroup('7'), room)
  conversation.composer.switchMode()
  runInAction(() => {
    room.groupGameState = 'inProgress'
  })
  const { getByText, queryByText } = render(<GameBottomBar room={room} conversation={conversation} />)
  const button = getByText('Hold to talk')
  fireEvent.pointerDown(button, { isPrimary: true })
  const { pushToTalk } = conversation.composer
  // Checks that the press has registered, or the tests below would fail for a misleading reason.
  expect(pushToTalk.isOpen).toBe(true)
  return { room, conversation, pushToTalk, button, queryByText }
}

test('keeps the push-to-talk button until it is released, even if suggested replies arrive', async () => {
  const { room, pushToTalk, button, queryByText } = await holdToTalk()
  // `act` applies the rerender before the next line. The replies arrive while the button is still
  // held.
  act(() =>
    room.replySuggestions.offerPresetReplies({ tabs: ['Wait'], is_force: true }, { isWriting: false }),
  )
  // Tests the same DOM node, not a lookalike. A button that was mounted anew would never see the
  // release of the touch that began on the old one.
  expect(button.isConnected).toBe(true)
  expect(queryByText('Wait')).toBeNull()
  fireEvent.pointerUp(button)
  expect(pushToTalk.isOpen).toBe(false)
  // The replies weren't lost: they appear as soon as push-to-talk has closed.
  expect(queryByText('Wait')).not.toBeNull()
})

test('if the phone interrupts the touch, the text can be edited instead of being sent', async () => {
  const { conversation, pushToTalk, button } = await holdToTalk()
  const sendText = vi.spyOn(conversation.composer, 'sendText').mockResolvedValue()
  pushToTalk.onRecognizedStarted()
  pushToTalk.onRecognizing('Never open')
  fireEvent.pointerCancel(button)
  // A cancelled touch keeps the text recognized so far, whereas a normal release closes
  // push-to-talk, as the test above shows.
  expect([pushToTalk.state, pushToTalk.text]).toEqual(['editing', 'Never open'])
  expect(sendText).not.toHaveBeenCalled()
})
