import { beforeEach, expect, test, vi } from 'vitest'
import { eventBus } from '../../core/EventBus'
import { GroupNotificationInitEvent } from '../../core/events/GroupNotificationInitEvent'
import { NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { locator } from '../../core/ServiceLocator'
import { session } from '../../core/Session'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { ImageUploadUtilGroupChat } from '../../ui/media/upload/ImageUploadUtilGroupChat'
import { UploadQueue } from './UploadQueue'

/** Uploads one file at a time, when the test says so. */
function start() {
  const waiting = new Map<string, (outcome: boolean | 'no answer') => void>()
  // Paths stay here until their upload reports the cancellation, which may be long after the call
  // if they still wait in a batch.
  const cancelled = new Set<string>()
  const upload: (typeof ImageUploadUtilGroupChat.prototype)['uploadSingleFile'] = async (
    path,
    onError,
    onSuccess,
  ) => {
    // A path that was cancelled before its turn fails at once, without an entry in the map, so no
    // test has to end it.
    const outcome =
      !cancelled.has(path) &&
      (await new Promise<boolean | 'no answer'>((resolve) => waiting.set(path, resolve)))
    if (outcome === true) onSuccess({ path, fileName: path, fileUrl: `https://${path}`, thumbnailUrl: '' })
    else {
      const isUnanswered = outcome === 'no answer'
      // The deletion returns true only for a cancelled path, and it clears the mark, so the same
      // path can be uploaded when it is picked again.
      onError({ path, fileName: path, message: 'no', isCancelled: cancelled.delete(path), isUnanswered })
    }
  }
  const uploader = {
    uploadSingleFile: upload,
    async uploadMultipleFiles(paths: string[], ...listeners: [never, never]) {
      // The next path starts only after the previous one is settled, whether it succeeded or
      // failed.
      for (const path of paths) await upload(path, ...listeners)
    },
    cancel(path: string) {
      cancelled.add(path)
      // An upload under way ends as a failure with isCancelled set; for a path still waiting, only
      // the mark above counts.
      waiting.get(path)?.(false)
    },
  }
  locator.put(ImageUploadUtilGroupChat, () => uploader as unknown as ImageUploadUtilGroupChat)
  const begun = (path: string) => vi.waitFor(() => expect(waiting.has(path)).toBe(true))
  const end = async (path: string, outcome: boolean | 'no answer' = true) => {
    await begun(path)
    waiting.get(path)!(outcome)
    // Without this, a second try of the same path would seem to have begun already, and the old
    // resolver would be called to no effect.
    waiting.delete(path)
    // A timer runs after the pending promise callbacks, so the status is updated and the next
    // upload has started when this returns.
    await new Promise((resolve) => setTimeout(resolve))
  }
  // A known id would return the queue of an earlier test, with its files and its old uploader.
  return { queue: UploadQueue.forGroup(crypto.randomUUID()), begun, end }
}

beforeEach(() => locator.delete(ImageUploadUtilGroupChat))

const states = ({ files }: UploadQueue) => files.map(({ name, status }) => `${name} ${status}`)

test('photos added while others are on their way are uploaded after them', async () => {
  const { queue, end } = start()
  queue.onAddImage(['a.png', 'b.png'])
  await end('a.png')
  // The loop is busy with the first batch, so this photo waits for a batch of its own.
  queue.onAddImage(['c.png'])
  expect(states(queue)).toEqual(['a.png success', 'b.png loading', 'c.png loading'])
  await end('b.png', false)
  await end('c.png')
  expect(states(queue)).toEqual(['a.png success', 'b.png failed', 'c.png success'])

  // Only a failed file can be retried, so this call changes nothing.
  queue.retryUploadFile('a.png')
  queue.retryUploadFile('b.png')
  expect(states(queue)).toEqual(['a.png success', 'b.png loading', 'c.png success'])
  await end('b.png')
  expect(queue.onUploadFile().map(({ fileUrl }) => fileUrl)).toEqual([
    'https://a.png',
    'https://b.png',
    'https://c.png',
  ])
  expect(queue.files).toEqual([])
})

test('a photo that was removed is neither sent in place of another nor waited for', async () => {
  const { queue, begun, end } = start()
  queue.onAddImage(['wrong.png', 'right.png'])
  await begun('wrong.png')
  queue.remove('wrong.png')
  await end('right.png')
  expect(queue.onUploadFile()).toMatchObject([{ name: 'right.png', fileUrl: 'https://right.png' }])
})

test('a photo that is taken out while it waits, and picked again, is uploaded', async () => {
  const { queue, end } = start()
  queue.onAddImage(['first.png', 'again.png'])
  queue.remove('again.png')
  // The path still counts as handed over from the first pick. Once the batch reaches it and
  // reports the cancellation, the path is free and the loop takes it up in a new batch.
  queue.onAddImage(['again.png'])
  await end('first.png')
  await end('again.png')
  expect(states(queue)).toEqual(['first.png success', 'again.png success'])
})

test('what got no answer goes up with the network, or when the draft is opened again; a refusal stays', async () => {
  const { queue, end } = start()
  queue.onAddImage(['lost.png', 'refused.png'])
  await end('lost.png', 'no answer')
  await end('refused.png', false)
  expect(states(queue)).toEqual(['lost.png failed', 'refused.png failed'])
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await end('lost.png', 'no answer')
  expect(states(queue)).toEqual(['lost.png failed', 'refused.png failed'])

  // Taking the files out and putting them back stands for reopening the draft. It also resets the
  // count of failures.
  queue.restore(queue.files.splice(0))
  await end('lost.png')
  expect(states(queue)).toEqual(['lost.png success', 'refused.png failed'])
})

test('what was just picked goes before what is tried again, which goes up one by one', async () => {
  const { queue, begun, end } = start()
  queue.onAddImage(['a.png', 'b.png'])
  for (const path of ['a.png', 'b.png']) await end(path, 'no answer')
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  // The retry must be under way before the other photo is picked, or that one would go first.
  await begun('a.png')
  const other = UploadQueue.forGroup(crypto.randomUUID())
  other.onAddImage(['c.png'])
  await end('a.png')
  await end('c.png')
  // Retries go up in batches of one, so the new photo gets in between the two.
  expect([states(queue), states(other)]).toEqual([['a.png success', 'b.png loading'], ['c.png success']])
  await end('b.png')
})

test('after ten tries without an answer, a photo waits for the user', async () => {
  const { queue, end } = start()
  const connect = async () => {
    eventBus.fire(new GroupNotificationInitEvent())
    await new Promise((resolve) => setTimeout(resolve))
  }
  queue.onAddImage(['a.png'])
  await end('a.png', 'no answer')
  for (const comeBack of [() => queue.retryUploads(), () => queue.retryUploadFile('a.png')]) {
    // The first failure came before this loop or from the previous round's last step. Nine more
    // make ten, so the next reconnect leaves the photo alone until the user's action clears the
    // count.
    for (let tries = 1; tries < 10; tries++) {
      await connect()
      await end('a.png', 'no answer')
    }
    await connect()
    expect(states(queue)).toEqual(['a.png failed'])
    comeBack()
    await end('a.png', 'no answer')
  }
  await connect()
  await end('a.png')
  expect(states(queue)).toEqual(['a.png success'])
})

test('what another window has yet to upload is kept here, too, and what it has sent is gone', async () => {
  const { queue, end } = start()
  queue.onAddImage(['own.png'])
  await end('own.png')
  const [own] = queue.files
  const other = { path: 'other.png', name: 'other.png', mimeType: 'image/png', status: 'loading' } as const
  // It may not have heard yet that the own one is uploaded.
  queue.syncFromOtherTab([other, { ...own!, status: 'loading' }])
  expect(states(queue)).toEqual(['own.png success'])
  expect(queue.filesToPersist.map(({ path }) => path)).toEqual(['own.png', 'other.png'])

  // The own photo is uploaded but no longer in the shared list, so it was sent elsewhere and goes.
  // The other one is only kept for saving and never joins the files shown here.
  queue.syncFromOtherTab([other])
  expect([states(queue), queue.filesToPersist]).toEqual([[], [other]])
})

test('what another window has taken out or sent goes up here no longer, unless for another chat', async () => {
  const { begun, end } = start()
  const [queue, elsewhere] = [UploadQueue.forGroup('here'), UploadQueue.forGroup('elsewhere')]
  queue.onAddImage(['gone.png', 'next.png'])
  elsewhere.onAddImage(['gone.png'])
  await begun('gone.png')
  const other = new BroadcastChannel('zorvi.attachments')
  other.postMessage({ imGroupId: 'here', paths: ['gone.png'] })
  // This photo can start only once the notice has arrived and cancelled the one before it, so no
  // extra wait is needed.
  await end('next.png')
  await end('gone.png')
  other.close()
  expect([states(queue), states(elsewhere)]).toEqual([['next.png success'], ['gone.png success']])
})

test('nothing goes up after a sign-out', async () => {
  signInTestUser('ana')
  const { queue, begun, end } = start()
  queue.onAddImage(['first.png', 'second.png'])
  await begun('first.png')
  await session.cleanUpSession()
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await new Promise((resolve) => setTimeout(resolve))
  // Cancelled uploads leave the status as it was, and the closed queue no longer reacts to the
  // network.
  expect(states(queue)).toEqual(['first.png loading', 'second.png loading'])

  // A new queue gets its turn only if the cancelled batch has released the shared loop.
  const next = UploadQueue.forGroup('next')
  next.onAddImage(['next.png'])
  await end('next.png')
  expect(states(next)).toEqual(['next.png success'])
})
