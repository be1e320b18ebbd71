import { makeObservable, observable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { eventBus } from '../../core/EventBus'
import { onceQuiet } from '../../core/onceQuiet'
import type { GroupId } from '../../model/group/ids'
import { GroupAssistantActionType } from '../../model/message/GroupAssistantActionType'
import type { TaskList } from '../../model/task/TaskList'
import { TaskListEvent } from '../../model/task/TaskListEvent'
import { getProcessList } from '../../model/task/taskCalls'

const beginningsAndEnds: (number | undefined)[] = [
  GroupAssistantActionType.generateThingStart,
  GroupAssistantActionType.generateThingEnd,
  GroupAssistantActionType.generateThingError,
  GroupAssistantActionType.updateVip,
  GroupAssistantActionType.templateStart,
  GroupAssistantActionType.templateEnd,
]

/** Whether a message with this action means that the tasks are others now. */
export const changesTasks = (action: number | undefined) => beginningsAndEnds.includes(action)

/** What the assistant has in hand for a group. */
export class TaskProgress {
  processList: TaskList = {}
  /** How many tasks there are; 0 also when nobody knows. */
  processLength = 0
  /** Messages tell of tasks that have begun or ended, and many may come at once. */
  readonly changed = onceQuiet((groupId: GroupId) => void this.getProcessList(groupId))
  private questions = 0

  constructor() {
    makeObservable(this, { processList: observableRef, processLength: observable })
  }

  async getProcessList(groupId: GroupId): Promise<void> {
    const question = ++this.questions
    const { answer: tasks } = await ask(getProcessList, { group_id: groupId })
    // An older answer that comes late would bring back tasks that have ended.
    if (question !== this.questions) return
    runInAction(() => {
      this.processList = tasks ?? this.processList
      this.processLength = tasks?.process_length ?? 0
    })
    if (tasks) eventBus.fire(new TaskListEvent(groupId, tasks))
  }
}
