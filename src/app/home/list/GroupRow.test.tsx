// @vitest-environment jsdom
import { fireEvent, render, waitFor } from '@testing-library/react'
import { runInAction } from 'mobx'
import { expect, test, vi } from 'vitest'
import { LoadingUtil } from '../../../core/feedback/LoadingUtil'
import { openTestAgora, testConversation } from '../../../im/testing/openTestAgora'
import { S } from '../../../l10n/S'
import { JumpUtils } from '../../../routes/JumpUtils'
import { GroupRow } from './GroupRow'

test('a conversation that is tapped before the service has started opens when it has', async () => {
  await S.load('en')
  const { agora } = await openTestAgora([testConversation('7')])
  const jump = vi.spyOn(JumpUtils, 'jumpToGroupChat').mockResolvedValue()
  const start = (appKey: string) => runInAction(() => Object.assign(agora, { appKey }))
  start('')
  const group = agora.groupOf('7')
  const { getAllByRole } = render(<GroupRow agora={agora} group={group} />)
  fireEvent.click(getAllByRole('button')[0]!)
  expect(jump).not.toHaveBeenCalled()
  start('zorvi#test')
  await waitFor(() => expect(jump.mock.calls).toEqual([[group]]))
  expect(LoadingUtil.loadStayType).toBeUndefined()
})
