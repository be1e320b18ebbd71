/*
 * Drives the usage log through a fake back end that serves a fixed number of entries per tab, in
 * pages of at most ten, and can be switched to fail. A single log object goes through failure,
 * retry, further pages and a tab change, so each expectation builds on the steps before it.
 */
import { expect, test } from 'vitest'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { getCreditTransactions } from '../../model/plan/planEndpoints'
import { SubscribeUsageLogLogic } from './SubscribeUsageLogLogic'

test('loads the log page by page, retries after a failure, and ignores late responses for another tab', async () => {
  const entries = { all: 25, deduction: 3, deposit: 22 }
  let isDown = true
  fakeBackend([
    getCreditTransactions,
    ({ type, page }: { type: keyof typeof entries; page: string }) => {
      if (isDown) return new ErrorResponse(500)
      // The last page is shorter: for 25 entries, page 2 holds min(10, 25 - 20) = 5.
      const length = Math.min(10, entries[type] - 10 * Number(page))
      const entry = { conversation_id: '', conversation_title: type, log_date: '2024-05-01T10:00:00Z' }
      return { count: entries[type], logs: Array.from({ length }, () => entry) }
    },
  ])
  const log = new SubscribeUsageLogLogic()
  const getState = () => [log.list.length, log.footer]
  await log.refreshPlanLogList()
  expect(getState()).toEqual([0, 'failed'])
  isDown = false
  await log.loadMorePlanLogList()
  expect(getState()).toEqual([10, 'idle'])
  await log.loadMorePlanLogList()
  // Not awaited, so that the tab changes while this request is still running.
  const lateResponse = log.loadMorePlanLogList()
  log.curTabIndex = 1
  await lateResponse
  expect(getState()).toEqual([3, 'noMore'])
  expect(new Set(log.list.map((entry) => entry.conversation_title))).toEqual(new Set(['deduction']))
})
