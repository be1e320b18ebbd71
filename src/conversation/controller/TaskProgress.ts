import { makeObservable, observable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { debounce } from '../../core/debounce'
import { eventBus } from '../../core/EventBus'
import type { GroupId } from '../../model/group/ids'
import { GroupAssistantActionType } from '../../model/message/GroupAssistantActionType'
import type { TaskList } from '../../model/task/TaskList'
import { TaskListUpdatedEvent } from '../../model/task/TaskListUpdatedEvent'
import { getRunningTasks } from '../../model/task/taskCalls'

const taskChangingActions: (number | undefined)[] = [
  GroupAssistantActionType.generateThingStart,
  GroupAssistantActionType.generateThingEnd,
  GroupAssistantActionType.generateThingError,
  GroupAssistantActionType.updateVip,
  GroupAssistantActionType.templateStart,
  GroupAssistantActionType.templateEnd,
]

/** Whether a message with this action means that the tasks are others now. */
export const isTaskChange = (action: number | undefined) => taskChangingActions.includes(action)

/** What the assistant has in hand for a group. */
export class TaskProgress {
  processList: TaskList = {}
  /** How many tasks there are; 0 also when nobody knows. */
  processLength = 0
  /** Messages tell of tasks that have begun or ended, and many may come at once. */
  readonly debouncedRefresh = debounce((groupId: GroupId) => void this.getProcessList(groupId))
  private lastRequestId = 0

  constructor() {
    makeObservable(this, { processList: observableRef, processLength: observable })
  }

  async getProcessList(groupId: GroupId): Promise<void> {
    const question = ++this.lastRequestId
    const { data: tasks } = await ask(getRunningTasks, { group_id: groupId })
    // An older answer that comes late would bring back tasks that have ended.
    if (question !== this.lastRequestId) return
    runInAction(() => {
      this.processList = tasks ?? this.processList
      this.processLength = tasks?.process_length ?? 0
    })
    if (tasks) eventBus.fire(new TaskListUpdatedEvent(groupId, tasks))
  }
}
