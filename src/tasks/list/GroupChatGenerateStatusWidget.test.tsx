// @vitest-environment jsdom
import { render } from '@testing-library/react'
import { beforeAll, expect, test } from 'vitest'
import { S } from '../../l10n/S'
import type { ProcessList } from '../../model/task/ProcessList'
import { GroupChatGenerateStatusWidget } from './GroupChatGenerateStatusWidget'

// The expected texts below are English, so these strings must be loaded before anything renders.
beforeAll(() => S.load('en'))

test('shows the elapsed time only while the task is running', () => {
  const task: ProcessList = { taskMode: 'process_list', title: 'Research', remark: '{"mode":6}' }
  const card = (isFinished: boolean) => (
    <GroupChatGenerateStatusWidget task={{ ...task, isFinished }} timezone="UTC" />
  )
  const { container, rerender } = render(card(false))
  // The task carries no creation time, and its count begins at 0.
  expect(container.textContent).toBe('Research for 0 seconds')
  rerender(card(true))
  // The space between label and duration is rendered even without a duration, hence `trim`.
  expect(container.textContent!.trim()).toBe('Research')
})
