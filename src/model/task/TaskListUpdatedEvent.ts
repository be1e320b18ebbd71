import type { GroupId } from '../group/ids'
import type { TaskList } from './TaskList'

/** The assistant's tasks for a group have been asked for anew: these are they. */
export class TaskListUpdatedEvent {
  constructor(
    readonly groupId: GroupId,
    readonly tasks: TaskList,
  ) {}
}
