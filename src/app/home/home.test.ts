import { beforeEach, expect, test, vi } from 'vitest'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { fakeBackend, Refusing } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { DraftStatusHelper } from '../../database/DraftStatusHelper'
import { DraftStatusModel } from '../../database/DraftStatusModel'
import { openTestDatabase } from '../../database/testing/testDatabase'
import { initializeUserGameProfile } from '../../model/person/ownCalls'
import { getConversations } from '../../model/task/homeTaskCalls'
import { getDraftStatus } from '../../model/template/draftCalls'
import { DraftStatusService } from './DraftStatusService'
import { GroupTaskLogic } from './GroupTaskLogic'
import { MainTabLogic } from './MainTabLogic'

let answers: Map<string, object[]>
let asked: ReturnType<typeof fakeBackend>

const next = (key: string) => answers.get(key)?.shift() ?? new Refusing(500)

beforeEach(async () => {
  await openTestDatabase()
  signInTestUser('1001')
  answers = new Map()
  asked = fakeBackend(
    [getConversations, ({ is_favoured }) => next(is_favoured)],
    [getDraftStatus, () => next('drafts')],
    [initializeUserGameProfile, () => next('figure')],
  )
  locator.delete(GroupTaskLogic)
})

test('the tasks are the user’s own, favoured ones first; a list that can’t be had stays', async () => {
  answers.set('1', [[{ id: 'a' }, { id: 'b', is_cooperation: true }]])
  answers.set('0', [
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
  await tasks.loadTasks()
  expect(ids()).toEqual(['a'])

  answers.set('1', [[{ id: 'f', created_at: 'yesterday' }]])
  await tasks.loadTasks()
  expect(ids()).toEqual(['a'])
})

test('a start finds out what has become of the drafts', async () => {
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
  answers.set('drafts', [{ success: true, data }])
  const tasks = locator.put(GroupTaskLogic, () => new GroupTaskLogic())
  const service = new DraftStatusService()
  await service.syncOnAppStart()
  await service.syncOnAppStart()

  expect(asked).toEqual([[getDraftStatus.path, { draft_ids: ['ready', 'running', 'unknown'] }]])
  const drafts = await DraftStatusHelper.getAll()
  expect(drafts.map(({ draftId, status, thumbnailUrl }) => [draftId, status, thumbnailUrl])).toEqual([
    ['ready', 2, 'f1'],
    ['running', 1, undefined],
  ])
  expect([tasks.generatingDraftCount, tasks.isDraftBlinking]).toEqual([1, true])
})

test.each([
  ['chat', 'groups'],
  ['work', 'tasks'],
  ['fun_filter_new', 'filters'],
  ['else', 'filters'],
])('the page "%s" of the sign-in is the tab %s', (page, tab) => {
  locator.find(StorageService).setDefaultUi(page)
  const mainTab = new MainTabLogic()
  mainTab.jumpToDefaultPage()
  expect(mainTab.groupTaskType).toBe(tab)
})

test('the figure for games is made once, and asked for again after two failures', async () => {
  vi.useFakeTimers()
  const mainTab = new MainTabLogic()
  signInTestUser('')
  const waiting = mainTab.initializeUserGameImage()
  await vi.advanceTimersByTimeAsync(1000)
  signInTestUser('1001')
  await vi.advanceTimersByTimeAsync(1000)
  await waiting
  expect(asked).toHaveLength(2)

  answers.set('figure', [new Refusing(500), {}])
  await mainTab.initializeUserGameImage()
  await mainTab.initializeUserGameImage()
  expect(asked).toHaveLength(4)
  vi.useRealTimers()
})
