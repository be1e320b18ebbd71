/*
 * Runs `FeedbackLogic` against a fake back end and a plain `Map` in place of the real storage. The
 * back end hands each request to a callback that gives the response under test, and the recorded
 * requests are compared with what should have been sent. The storage is faked because a dislike is
 * kept in two places, in the logic's own box and in the storage.
 */
import { beforeEach, expect, test } from 'vitest'
import { snackBar } from '../../core/feedback/SnackBar'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { dislikeAnswer } from '../../model/answer/feedbackEndpoints'
import { getFileUrl } from '../../model/product/productEndpoints'
import { FeedbackLogic } from './FeedbackLogic'

let requests: ReturnType<typeof fakeBackend>
let feedbackResponse: object
let stored: Map<string, unknown>

beforeEach(() => {
  // The callback reads `feedbackResponse` only when a request arrives, so a test can set the
  // response after this hook has run.
  requests = fakeBackend([dislikeAnswer, () => feedbackResponse])
  // A new map for each test, so that a dislike stored in one row can't pass for the result of the
  // next.
  stored = new Map()
  locator.delete(StorageService)
  locator.put(StorageService, () => ({ storage: stored }) as unknown as StorageService)
})

test.each([
  [{ success: true }, 'dislike'],
  [{ success: false }, ''],
  [new ErrorResponse(500), ''],
])('a dislike with the response %j stores the feedback type "%s"', async (response, type) => {
  feedbackResponse = response
  const logic = new FeedbackLogic()
  await logic.feedback()
  expect(requests).toEqual([['/api/feedback/', { conversation_id: '', feedback_type: 'dislike' }]])
  // The storage is checked on its own because `getFeedbackType` prefers the value in memory and
  // would hide a missing write. `?? ''` turns an absent entry into the empty string that the
  // getter returns in that case.
  expect([logic.getFeedbackType(), stored.get('feedbackType_') ?? '']).toEqual([type, type])
})

test('shows a success message but sends nothing if sending is disabled', async () => {
  const logic = new FeedbackLogic()
  logic.isSendingEnabled = false
  await logic.feedback()
  expect(requests).toEqual([])
  expect(snackBar.current).toBeDefined()
})

// In turn: a null `cover` is left out, a string among the images is dropped while the object next
// to it stays, an image object with unfitting fields makes the whole result undefined, and so does
// an HTTP error.
test.each([
  [
    { file_url: 'f', cover: null, imgs_url: [] },
    { file_url: 'f', imgs_url: [] },
  ],
  [{ imgs_url: ['x', { url: 'u', width: 3 }] }, { imgs_url: [{ url: 'u', width: 3 }] }],
  [{ imgs_url: [{ width: '3' }] }, undefined],
  [new ErrorResponse(404), undefined],
])('reads the files of a slide deck from the response %j → %j', async (response, files) => {
  fakeBackend([getFileUrl, () => response])
  expect(await new FeedbackLogic().getFileUrl('7')).toEqual(files)
})
