// @vitest-environment jsdom
import { fireEvent, render } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { GameLauncher } from '../../../routes/GameLauncher'
import { type Conversation, ConversationContext } from '../../Conversation'
import { GameInnerItem } from './GameInnerItem'

test('joins the game on a tap and on a click without a pointer, but not on a long press', () => {
  // Replaces the launcher, so that the calls are counted and no game is opened.
  const join = vi.spyOn(GameLauncher, 'join').mockResolvedValue()
  const message = new GroupChatMessageModel({ game_info: { game_sub_group_id: '7' } })
  // The card ignores taps on messages without an ID.
  message.imMessageId = 'm'
  const conversation = { group: { imGroupId: '1' } } as Conversation
  const { getByRole } = render(
    <ConversationContext value={conversation}>
      <GameInnerItem message={message} />
    </ConversationContext>,
  )
  // The timeStamp of an event is read-only, so an own property hides it to make the durations
  // exact.
  const withTimeStamp = (event: Event, timeStamp: number) =>
    Object.defineProperty(event, 'timeStamp', { value: timeStamp })
  const card = getByRole('button')
  const click = (time: number) =>
    fireEvent(card, withTimeStamp(new MouseEvent('click', { bubbles: true }), time))
  const press = (from: number, to: number) => {
    fireEvent(card, withTimeStamp(new Event('pointerdown', { bubbles: true }), from))
    click(to)
  }
  click(5000)
  press(6000, 6100)
  expect(join).toHaveBeenCalledTimes(2)
  // 450 ms exceed the limit of 420, so the count stays at two.
  press(7000, 7450)
  expect(join).toHaveBeenCalledTimes(2)
  // The long press must leave no start time behind, or this click would count as held for 2000 ms.
  click(9000)
  expect(join).toHaveBeenCalledTimes(3)
})
