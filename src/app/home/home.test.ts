/*
 * Checks the home page's task list, draft sync, default tab and game character creation against a
 * fake back end. Each test queues answers in `responses` under a key, the endpoint handlers take
 * them from the front, and `requests` records what was sent. Both are replaced before each test,
 * as are the test database and the signed-in user, so a test must fill its queues before it calls
 * the logic.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { DraftStatusHelper } from '../../database/DraftStatusHelper'
import { DraftStatusModel } from '../../database/DraftStatusModel'
import { openTestDatabase } from '../../database/testing/testDatabase'
import { createGameCharacterIfMissing } from '../../model/person/ownEndpoints'
import { getHomePageTasks } from '../../model/task/homeTaskEndpoints'
import { getTemplateGenerationStatuses } from '../../model/template/draftEndpoints'
import { DraftStatusService } from './DraftStatusService'
import { GroupTaskLogic } from './GroupTaskLogic'
import { MainTabLogic } from './MainTabLogic'

let responses: Map<string, object[]>
let requests: ReturnType<typeof fakeBackend>

/**
 * Each answer is used once. A missing or used-up queue gives error 500, so a test makes a request
 * fail by queueing nothing for it.
 */
const nextResponse = (key: string) => responses.get(key)?.shift() ?? new ErrorResponse(500)

beforeEach(async () => {
  await openTestDatabase()
  signInTestUser('1001')
  responses = new Map()
  requests = fakeBackend(
    [getHomePageTasks, ({ is_favoured }) => nextResponse(is_favoured)],
    [getTemplateGenerationStatuses, () => nextResponse('drafts')],
    [createGameCharacterIfMissing, () => nextResponse('character')],
  )
  // The drafts test puts its own instance in the locator, which must not carry over to another
  // test.
  locator.delete(GroupTaskLogic)
})

test('lists favorite tasks first, leaves out tasks in groups and folders, and keeps the old list if a request fails', async () => {
  // The keys are the values of `is_favoured`. A blank or null `folder_id` counts as no folder, but
  // 0 is a folder, so 'd' is left out along with the group task 'b'.
  responses.set('1', [[{ id: 'a' }, { id: 'b', is_cooperation: true }]])
  responses.set('0', [
    [
      { id: 'c', folder_id: '  ' },
      { id: 'd', folder_id: 0 },
      { id: 'e', folder_id: null },
    ],
    [],
  ])
  const tasks = new GroupTaskLogic()
  const ids = () => tasks.taskItems.map(({ id }) => id)
  await tasks.loadTasks()
  expect(ids()).toEqual(['a', 'c', 'e'])
  // Now the queue for '1' is used up and '0' answers with an empty list: the favorite 'a' survives
  // the failed request, while 'c' and 'e' go.
  await tasks.loadTasks()
  expect(ids()).toEqual(['a'])

  // The list has to stay as it is, because `created_at` holds no date here and the queue for '0'
  // is used up.
  responses.set('1', [[{ id: 'f', created_at: 'yesterday' }]])
  await tasks.loadTasks()
  expect(ids()).toEqual(['a'])
})

test('updates the drafts once per start, and deletes those that are finished or unknown to the back end', async () => {
  for (const [draftId, status] of [
    ['ready', 1],
    ['running', 1],
    ['unknown', 1],
    ['old', 2],
  ] as const) {
    await DraftStatusHelper.upsert(new DraftStatusModel({ draftId, status, userId: '1001' }))
  }
  const output_params = {
    generated_images: [{ result: { uri: 'u1' } }],
    generated_videos: [{ result: { first_frame: 'f1' } }],
  }
  const data = { ready: { status: 2, output_params }, running: {} }
  responses.set('drafts', [{ success: true, data }])
  // The service is created without a reference to the logic, so the instance is registered before
  // the sync for the last check to see the effect.
  const tasks = locator.put(GroupTaskLogic, () => new GroupTaskLogic())
  const service = new DraftStatusService()
  await service.syncOnAppStart()
  await service.syncOnAppStart()

  // 'old' already has status 2 and isn't asked about. The second start adds no request.
  expect(requests).toEqual([
    [getTemplateGenerationStatuses.path, { draft_ids: ['ready', 'running', 'unknown'] }],
  ])
  const drafts = await DraftStatusHelper.getAll()
  // 'ready' has only just finished, so it stays, with the video's first frame preferred to the
  // image 'u1'. The empty answer for 'running' leaves its status at 1.
  expect(drafts.map(({ draftId, status, thumbnailUrl }) => [draftId, status, thumbnailUrl])).toEqual([
    ['ready', 2, 'f1'],
    ['running', 1, undefined],
  ])
  expect([tasks.generatingDraftCount, tasks.isDraftBlinking]).toEqual([1, true])
})

// A page without a tab of its own, such as 'else', falls back to the filters.
test.each([
  ['chat', 'groups'],
  ['work', 'tasks'],
  ['fun_filter_new', 'filters'],
  ['else', 'filters'],
])('landing page "%s" opens the tab "%s"', (page, tab) => {
  locator.find(StorageService).setDefaultUi(page)
  const mainTab = new MainTabLogic()
  mainTab.selectDefaultTab()
  expect(mainTab.groupTaskType).toBe(tab)
})

test('creates the game character only once, and tries again later if two requests have failed', async () => {
  vi.useFakeTimers()
  const mainTab = new MainTabLogic()
  signInTestUser('')
  // Not awaited yet, because the user has to change and the fake clock has to advance while the
  // call is pending.
  const waiting = mainTab.initializeUserGameImage()
  await vi.advanceTimersByTimeAsync(1000)
  signInTestUser('1001')
  await vi.advanceTimersByTimeAsync(1000)
  await waiting
  expect(requests).toHaveLength(2)

  // The first call makes requests three and four, a failure and a success. The second call must
  // send nothing, so the total stays at four.
  responses.set('character', [new ErrorResponse(500), {}])
  await mainTab.initializeUserGameImage()
  await mainTab.initializeUserGameImage()
  expect(requests).toHaveLength(4)
  vi.useRealTimers()
})
