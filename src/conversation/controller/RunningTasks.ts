import { makeObservable, observable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { createDebouncer } from '../../core/createDebouncer'
import { eventBus } from '../../core/EventBus'
import type { GroupId } from '../../model/group/ids'
import { GroupAssistantActionType } from '../../model/message/GroupAssistantActionType'
import type { TaskList } from '../../model/task/TaskList'
import { TaskListUpdatedEvent } from '../../model/task/TaskListUpdatedEvent'
import { getRunningTasks } from '../../model/task/taskEndpoints'

const taskChangingActions: (number | undefined)[] = [
  GroupAssistantActionType.generateThingStart,
  GroupAssistantActionType.generateThingEnd,
  GroupAssistantActionType.generateThingError,
  GroupAssistantActionType.updateVip,
  GroupAssistantActionType.templateStart,
  GroupAssistantActionType.templateEnd,
]

/** True if a message with this action means that a task has started or ended. */
export const isTaskStartOrEnd = (action: number | undefined) => taskChangingActions.includes(action)

/** The tasks that the assistant is working on for a group. */
export class RunningTasks {
  processList: TaskList = {}
  /** Number of running tasks, or 0 if they couldn't be loaded. */
  processLength = 0
  /** Debounced, because several messages about started or finished tasks may arrive at once. */
  readonly debouncedRefresh = createDebouncer((groupId: GroupId) => void this.loadRunningTasks(groupId))
  private lastRequestId = 0

  constructor() {
    makeObservable(this, { processList: observableRef, processLength: observable })
  }

  async loadRunningTasks(groupId: GroupId): Promise<void> {
    const requestId = ++this.lastRequestId
    const { data: tasks } = await ask(getRunningTasks, { group_id: groupId })
    // Ignore outdated responses, which would bring back finished tasks.
    if (requestId !== this.lastRequestId) return
    runInAction(() => {
      this.processList = tasks ?? this.processList
      this.processLength = tasks?.process_length ?? 0
    })
    if (tasks) eventBus.fire(new TaskListUpdatedEvent(groupId, tasks))
  }
}
