/*
 * Checks the order, retries, cancelling and syncing of attachment uploads against a fake uploader,
 * whose uploads stay open until they are settled or cancelled. `createQueue` registers that fake
 * with the service locator and returns a queue for a new group, with functions to wait for an
 * upload and to end it. The tests add files, end uploads in the order they expect, and compare
 * names and statuses. Waiting for an upload that does not start fails the test, so the order of
 * the `finishUpload` calls is part of what is checked.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { eventBus } from '../../core/EventBus'
import { GroupNotificationInitEvent } from '../../core/events/GroupNotificationInitEvent'
import { NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { locator } from '../../core/ServiceLocator'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { ImageUploadUtilGroupChat } from '../../ui/media/upload/ImageUploadUtilGroupChat'
import { AttachmentUploads } from './AttachmentUploads'

/** Creates a queue with a fake uploader. The test ends each upload with `finishUpload`. */
function createQueue() {
  // Maps the path of an upload that has started to the function that settles it. Paths still
  // waiting for their turn are absent.
  const pendingUploads = new Map<string, (outcome: boolean | 'no response') => void>()
  const cancelled = new Set<string>()
  const upload: (typeof ImageUploadUtilGroupChat.prototype)['uploadSingleFile'] = async (
    path,
    onError,
    onSuccess,
  ) => {
    // A path cancelled before its turn fails at once and is never registered as pending.
    const outcome =
      !cancelled.has(path) &&
      (await new Promise<boolean | 'no response'>((resolve) => pendingUploads.set(path, resolve)))
    if (outcome === true) onSuccess({ path, fileName: path, fileUrl: `https://${path}`, thumbnailUrl: '' })
    else {
      // Tells a lost response from a refusal, which is `false`. Only the former is retried
      // automatically.
      const isUnanswered = outcome === 'no response'
      // `delete` returns whether the path was marked and clears the mark, so one cancellation
      // affects one attempt and the path can be uploaded again.
      onError({ path, fileName: path, message: 'no', isCancelled: cancelled.delete(path), isUnanswered })
    }
  }
  const uploader = {
    uploadSingleFile: upload,
    async uploadMultipleFiles(paths: string[], ...listeners: [never, never]) {
      // One at a time: the second path starts only when the first has been settled.
      for (const path of paths) await upload(path, ...listeners)
    },
    cancel(path: string) {
      // Marked before settling, so that the failure is reported as a cancellation.
      cancelled.add(path)
      pendingUploads.get(path)?.(false)
    },
  }
  locator.put(ImageUploadUtilGroupChat, () => uploader as unknown as ImageUploadUtilGroupChat)
  const waitForUpload = (path: string) => vi.waitFor(() => expect(pendingUploads.has(path)).toBe(true))
  const finishUpload = async (path: string, outcome: boolean | 'no response' = true) => {
    await waitForUpload(path)
    pendingUploads.get(path)!(outcome)
    // Removed before the wait below, during which a retry may register the same path anew.
    pendingUploads.delete(path)
    // Lets the pending promise callbacks run, so that statuses are up to date and the next upload
    // can start before the test goes on.
    await new Promise((resolve) => setTimeout(resolve))
  }
  return { queue: AttachmentUploads.forGroup(crypto.randomUUID()), waitForUpload, finishUpload }
}

beforeEach(() => locator.delete(ImageUploadUtilGroupChat))

const statuses = ({ files }: AttachmentUploads) => files.map(({ name, status }) => `${name} ${status}`)

test('uploads photos added during an upload after it, and retries only failed ones', async () => {
  const { queue, finishUpload } = createQueue()
  queue.onAddImage(['a.png', 'b.png'])
  await finishUpload('a.png')
  queue.onAddImage(['c.png'])
  expect(statuses(queue)).toEqual(['a.png success', 'b.png loading', 'c.png loading'])
  await finishUpload('b.png', false)
  await finishUpload('c.png')
  expect(statuses(queue)).toEqual(['a.png success', 'b.png failed', 'c.png success'])

  // Has no effect, because a.png has already been uploaded.
  queue.retryUploadFile('a.png')
  queue.retryUploadFile('b.png')
  expect(statuses(queue)).toEqual(['a.png success', 'b.png loading', 'c.png success'])
  await finishUpload('b.png')
  // The order is that of adding, although b.png finished last. Taking the files also empties the
  // queue.
  expect(queue.onUploadFile().map(({ fileUrl }) => fileUrl)).toEqual([
    'https://a.png',
    'https://b.png',
    'https://c.png',
  ])
  expect(queue.files).toEqual([])
})

test('a removed photo is not sent and does not hold up the others', async () => {
  const { queue, waitForUpload, finishUpload } = createQueue()
  queue.onAddImage(['wrong.png', 'right.png'])
  await waitForUpload('wrong.png')
  queue.remove('wrong.png')
  // wrong.png is never finished by the test, so right.png gets its turn only because the removal
  // settles the open upload.
  await finishUpload('right.png')
  expect(queue.onUploadFile()).toMatchObject([{ name: 'right.png', fileUrl: 'https://right.png' }])
})

test('uploads a photo that was removed while waiting and then picked again', async () => {
  const { queue, finishUpload } = createQueue()
  queue.onAddImage(['first.png', 'again.png'])
  // again.png is still behind first.png here. Its removal must not carry over to the second pick.
  queue.remove('again.png')
  queue.onAddImage(['again.png'])
  await finishUpload('first.png')
  await finishUpload('again.png')
  expect(statuses(queue)).toEqual(['first.png success', 'again.png success'])
})

test('retries unanswered uploads after a reconnect and when the draft is restored, but not rejected ones', async () => {
  const { queue, finishUpload } = createQueue()
  queue.onAddImage(['lost.png', 'refused.png'])
  await finishUpload('lost.png', 'no response')
  await finishUpload('refused.png', false)
  expect(statuses(queue)).toEqual(['lost.png failed', 'refused.png failed'])
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await finishUpload('lost.png', 'no response')
  // refused.png would be loading if the reconnect had retried it too.
  expect(statuses(queue)).toEqual(['lost.png failed', 'refused.png failed'])

  // `splice` empties the queue and hands over the same files with their statuses, as when a draft
  // is restored.
  queue.restoreFiles(queue.files.splice(0))
  await finishUpload('lost.png')
  expect(statuses(queue)).toEqual(['lost.png success', 'refused.png failed'])
})

test('uploads newly picked photos before the next retry', async () => {
  const { queue, waitForUpload, finishUpload } = createQueue()
  queue.onAddImage(['a.png', 'b.png'])
  for (const path of ['a.png', 'b.png']) await finishUpload(path, 'no response')
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await waitForUpload('a.png')
  const otherQueue = AttachmentUploads.forGroup(crypto.randomUUID())
  // Picked while a.png is being retried and b.png waits for its retry. c.png goes ahead of b.png,
  // even though it belongs to another group.
  otherQueue.onAddImage(['c.png'])
  await finishUpload('a.png')
  await finishUpload('c.png')
  expect([statuses(queue), statuses(otherQueue)]).toEqual([
    ['a.png success', 'b.png loading'],
    ['c.png success'],
  ])
  await finishUpload('b.png')
})

test('stops retrying after ten unanswered attempts, until the user returns or taps retry', async () => {
  const { queue, finishUpload } = createQueue()
  const reconnect = async () => {
    eventBus.fire(new GroupNotificationInitEvent())
    await new Promise((resolve) => setTimeout(resolve))
  }
  queue.onAddImage(['a.png'])
  await finishUpload('a.png', 'no response')
  for (const resume of [() => queue.retryUploads(), () => queue.retryUploadFile('a.png')]) {
    // The attempt before the loop is the first, and these nine make ten. After `resume`, counting
    // starts again with the attempt that it triggers.
    for (let attempt = 1; attempt < 10; attempt++) {
      await reconnect()
      await finishUpload('a.png', 'no response')
    }
    await reconnect()
    // An eleventh attempt would show as loading.
    expect(statuses(queue)).toEqual(['a.png failed'])
    resume()
    await finishUpload('a.png', 'no response')
  }
  await reconnect()
  await finishUpload('a.png')
  expect(statuses(queue)).toEqual(['a.png success'])
})

test('keeps files that another tab is still uploading, and drops those that it has sent', async () => {
  const { queue, finishUpload } = createQueue()
  queue.onAddImage(['own.png'])
  await finishUpload('own.png')
  const [own] = queue.files
  const otherTabsFile = {
    path: 'other.png',
    name: 'other.png',
    mimeType: 'image/png',
    status: 'loading',
  } as const
  // The other tab may not know yet that own.png has been uploaded.
  queue.syncFromOtherTab([otherTabsFile, { ...own!, status: 'loading' }])
  // The local success wins over the outdated "loading". other.png is not listed among this tab's
  // files, but is still persisted, so that saving here does not lose it.
  expect(statuses(queue)).toEqual(['own.png success'])
  expect(queue.filesToPersist.map(({ path }) => path)).toEqual(['own.png', 'other.png'])

  // own.png is now missing from the other tab's list, which means it was sent or removed there, so
  // it is dropped here as well.
  queue.syncFromOtherTab([otherTabsFile])
  expect([statuses(queue), queue.filesToPersist]).toEqual([[], [otherTabsFile]])
})

test('cancels the upload of a file that another tab has removed or sent, but not in other chats', async () => {
  const { waitForUpload, finishUpload } = createQueue()
  // Fixed ids, because the message below has to name one of the groups.
  const [queue, otherQueue] = [AttachmentUploads.forGroup('here'), AttachmentUploads.forGroup('elsewhere')]
  queue.onAddImage(['gone.png', 'next.png'])
  otherQueue.onAddImage(['gone.png'])
  await waitForUpload('gone.png')
  // A channel does not receive its own messages, but others of the same name do, even in the same
  // process. This one therefore plays the other tab.
  const otherTab = new BroadcastChannel('zorvi.attachments')
  otherTab.postMessage({ imGroupId: 'here', paths: ['gone.png'] })
  await finishUpload('next.png')
  // Ends the upload in the other chat, which has the same path but was not named in the message.
  await finishUpload('gone.png')
  otherTab.close()
  expect([statuses(queue), statuses(otherQueue)]).toEqual([['next.png success'], ['gone.png success']])
})

test('stops all uploads on sign-out, and starts new ones afterwards', async () => {
  signInTestUser('ana')
  const { queue, waitForUpload, finishUpload } = createQueue()
  queue.onAddImage(['first.png', 'second.png'])
  await waitForUpload('first.png')
  await sessionLifecycle.cleanUpSession()
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await new Promise((resolve) => setTimeout(resolve))
  // Both keep the status they had at sign-out: nothing marks them as failed, and the reconnect
  // does not change them.
  expect(statuses(queue)).toEqual(['first.png loading', 'second.png loading'])

  const next = AttachmentUploads.forGroup('next')
  next.onAddImage(['next.png'])
  // first.png was never finished by the test, so this also shows that uploads from the old session
  // do not block new ones.
  await finishUpload('next.png')
  expect(statuses(next)).toEqual(['next.png success'])
})
