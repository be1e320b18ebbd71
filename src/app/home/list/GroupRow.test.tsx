// @vitest-environment jsdom
import { fireEvent, render, waitFor } from '@testing-library/react'
import { runInAction } from 'mobx'
import { expect, test, vi } from 'vitest'
import { LoadingUtil } from '../../../core/feedback/LoadingUtil'
import { openTestAgora, testConversation } from '../../../im/testing/openTestAgora'
import { S } from '../../../l10n/S'
import { GroupChat } from '../../../model/group/GroupChat'
import { JumpUtils } from '../../../routes/JumpUtils'
import { GroupRow } from './GroupRow'

test('a chat that is tapped before the messaging client has started opens once it has', async () => {
  await S.load('en')
  const { agora } = await openTestAgora([testConversation('7')])
  const jump = vi.spyOn(JumpUtils, 'jumpToGroupChat').mockResolvedValue()
  /** The key is empty until the messaging client has started. */
  const setAppKey = (appKey: string) => runInAction(() => Object.assign(agora, { appKey }))
  // Puts the client back to its state before the start, so the tap has to wait instead of opening
  // the chat.
  setAppKey('')
  const tap = (group: GroupChat) => {
    const { container } = render(<GroupRow agora={agora} group={group} />)
    fireEvent.click(container.querySelector('[role=button]')!)
  }
  const group = agora.getGroup('7')
  tap(group)
  expect(jump).not.toHaveBeenCalled()
  setAppKey('zorvi#test')
  // The row continues asynchronously after the key is set, so the jump can't be expected at once.
  // The group is the tapped one, as it has an ID.
  await waitFor(() => expect(jump.mock.calls).toEqual([[group]]))

  // The chat with the assistant is listed before the back end has created it.
  tap(new GroupChat(''))
  // The key is already set, so this tap waits only for the chat itself. The row then opens the
  // group from `agora`, not the placeholder that was tapped.
  agora.setZorviGroup('8')
  await waitFor(() => expect(jump.mock.lastCall).toEqual([agora.getGroup('8')]))
  // No loading indicator may be left over once both waits have ended.
  expect(LoadingUtil.loadStayType).toBeUndefined()
})
