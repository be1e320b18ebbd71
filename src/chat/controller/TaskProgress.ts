import { makeObservable, observable, observableRef, runInAction } from 'mobx'
import { ApiProvider } from '../../core/ApiProvider'
import { eventBus } from '../../core/EventBus'
import { GroupTaskEvent } from '../../core/events/GroupTaskEvent'
import { locator } from '../../core/ServiceLocator'
import { GroupAssistantActionType } from '../../model/message/GroupAssistantActionType'
import { TaskList } from '../../model/task/TaskList'
import { TaskListEvent } from '../../model/task/TaskListEvent'

const beginningsAndEnds: (number | undefined)[] = [
  GroupAssistantActionType.generateThingStart,
  GroupAssistantActionType.generateThingEnd,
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

  constructor() {
    makeObservable(this, { processList: observableRef, processLength: observable })
  }

  /** `groupId` is the back end's. `action` is that of the message that made it necessary. */
  async getProcessList(groupId: string, action?: number): Promise<void> {
    const { status, body } = await locator
      .find(ApiProvider)
      .post('/api/group_chat/get_process_list', { group_id: groupId })
    const tasks = status === 200 ? TaskList.read(body) : undefined
    runInAction(() => {
      this.processList = tasks ?? this.processList
      this.processLength = tasks?.process_length ?? 0
    })
    if (tasks && changesTasks(action)) eventBus.fire(new TaskListEvent(tasks))
    if (this.processLength > 0) eventBus.fire(new GroupTaskEvent())
  }
}
