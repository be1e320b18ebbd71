import type { GroupId } from '../group/ids'
import type { TaskList } from './TaskList'

/** Fired after a group's running tasks have been reloaded. */
export class TaskListUpdatedEvent {
  constructor(
    readonly groupId: GroupId,
    readonly tasks: TaskList,
  ) {}
}
