import type { TaskList } from './TaskList'

/** A task of the assistant has begun or ended: these are the tasks now. */
export class TaskListEvent {
  constructor(readonly tasks: TaskList) {}
}
