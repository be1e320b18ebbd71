/*
 * Checks which responses `ReportDetailLogic` accepts as a report, using a faked back end, and how
 * its loading and failure flags change around a request.
 */
import { expect, test } from 'vitest'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { getReportContent } from '../../model/product/productEndpoints'
import { ReportDetailLogic } from './ReportDetailLogic'

// A missing title still counts as a report, but an empty one doesn't. Missing content, malformed
// data and error responses all fail.
test.each([
  [{ title: 'T', content: 'x', imgs_url: [{ url: 'u', width: 1024, height: 768.5 }] }, true],
  [{ title: 'T', content: 'x', imgs_url: null }, true],
  [{ content: 'x' }, true],
  [{ title: 'T', content: null }, false],
  [{ title: '', content: 'x' }, false],
  [{ title: 'T', imgs_url: ['u'] }, false],
  [{ title: 5 }, false],
  [[], false],
  [new ErrorResponse(404, { detail: 'gone' }), false],
  [new ErrorResponse(), false],
])('the response %j contains a report: %s', async (response, hasReport) => {
  const logic = new ReportDetailLogic('7')
  const requests = fakeBackend([getReportContent, () => response])
  const fetching = logic.fetchReportDetail()
  // This second call finds `isLoading` set and returns, hence the single request expected below.
  void logic.fetchReportDetail()
  expect(logic.isLoading).toBe(true)
  await fetching
  expect(requests).toHaveLength(1)
  expect([logic.isLoading, logic.hasFailed, Boolean(logic.report)]).toEqual([false, !hasReport, hasReport])

  // Fetching again must work after each row, and a success must clear an earlier failure.
  fakeBackend([getReportContent, () => ({ title: 'Now', content: 'x', imgs_url: [{ width: 1024 }] })])
  await logic.fetchReportDetail()
  // The width was sent as a number and arrives as a string.
  expect(logic.report).toEqual({ title: 'Now', content: 'x', imgs_url: [{ width: '1024' }] })
  expect(logic.hasFailed).toBe(false)
})

test('fails without a request if there is no id', async () => {
  const requests = fakeBackend()
  const logic = new ReportDetailLogic(undefined)
  await logic.fetchReportDetail()
  expect([requests, logic.isLoading, logic.hasFailed]).toEqual([[], false, true])
})
