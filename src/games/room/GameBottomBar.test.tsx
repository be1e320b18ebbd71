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

test('keeps the push-to-talk button until it is released, even if suggested replies arrive', async () => {
  signInTestUser('ana')
  fakeBackend()
  await S.load('en')
  const { agora } = await openTestAgora([testConversation('7')])
  vi.spyOn(SpeechToTextUtils.instance, 'startContinuousRecognition').mockResolvedValue(true)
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
  expect(conversation.composer.pushToTalk.isOpen).toBe(true)
  act(() =>
    room.replySuggestions.offerPresetReplies({ tabs: ['Wait'], is_force: true }, { isWriting: false }),
  )
  expect(button.isConnected).toBe(true)
  expect(queryByText('Wait')).toBeNull()
  fireEvent.pointerUp(button)
  expect(conversation.composer.pushToTalk.isOpen).toBe(false)
  expect(queryByText('Wait')).not.toBeNull()
})
