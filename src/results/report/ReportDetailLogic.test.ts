import { expect, test } from 'vitest'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { getReportContent } from '../../model/product/productCalls'
import { ReportDetailLogic } from './ReportDetailLogic'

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
])('of the reply %j there is something to read: %s', async (reply, isReadable) => {
  const logic = new ReportDetailLogic('7')
  const asked = fakeBackend([getReportContent, () => reply])
  const fetching = logic.fetchReportDetail()
  void logic.fetchReportDetail()
  expect(logic.isLoading).toBe(true)
  await fetching
  expect(asked).toHaveLength(1)
  expect([logic.isLoading, logic.hasFailed, Boolean(logic.report)]).toEqual([false, !isReadable, isReadable])

  fakeBackend([getReportContent, () => ({ title: 'Now', content: 'x', imgs_url: [{ width: 1024 }] })])
  await logic.fetchReportDetail()
  expect(logic.report).toEqual({ title: 'Now', content: 'x', imgs_url: [{ width: '1024' }] })
  expect(logic.hasFailed).toBe(false)
})

test('without an id nothing is asked', async () => {
  const asked = fakeBackend()
  const logic = new ReportDetailLogic(undefined)
  await logic.fetchReportDetail()
  expect([asked, logic.isLoading, logic.hasFailed]).toEqual([[], false, true])
})
