import { makeObservable, observable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import type { HomeTaskItem } from '../../model/task/HomeTaskItem'
import { getHomePageTasks } from '../../model/task/homeTaskEndpoints'

/** The user's tasks with the assistant, and the number of drafts that are being generated. */
export class GroupTaskLogic {
  /** Favorites first. */
  taskItems: readonly HomeTaskItem[] = []
  isTaskListLoaded = false
  hasDraftRedDot = false
  isDraftBlinking = false
  generatingDraftCount = 0

  private favouredTaskItems: readonly HomeTaskItem[] = []
  private nonFavouredTaskItems: readonly HomeTaskItem[] = []

  constructor() {
    makeObservable(this, {
      taskItems: observableRef,
      isTaskListLoaded: observable,
      hasDraftRedDot: observable,
      isDraftBlinking: observable,
      generatingDraftCount: observable,
    })
  }

  /** Keeps the previous tasks if a request fails. */
  async loadTasks(): Promise<void> {
    this.favouredTaskItems = (await fetchTasks('1')) ?? this.favouredTaskItems
    this.nonFavouredTaskItems = (await fetchTasks('0')) ?? this.nonFavouredTaskItems
    runInAction(() => {
      this.isTaskListLoaded = true
      this.taskItems = [...this.favouredTaskItems, ...this.nonFavouredTaskItems]
    })
  }

  setGeneratingDraftCount(count: number): void {
    runInAction(() => {
      this.generatingDraftCount = count
      this.isDraftBlinking = count > 0
      if (count > 0) this.hasDraftRedDot = true
    })
  }
}

sessionLifecycle.removeOnSignOut(GroupTaskLogic)

/** Leaves out tasks in groups and folders, which are listed elsewhere. */
async function fetchTasks(is_favoured: '0' | '1'): Promise<HomeTaskItem[] | undefined> {
  const { data } = await ask(getHomePageTasks, { is_favoured, skip: 0, limit: 50 })
  return data?.filter(({ isInGroup, folderId = '' }) => !isInGroup && folderId.trim() === '')
}
