import { action, makeObservable, observable, observableRef } from 'mobx'
import type { ProcessList } from '../../model/task/ProcessList'
import type { TaskList } from '../../model/task/TaskList'

/** The list of tasks on the task page. Finished tasks stay there until the page is closed. */
export class TaskSourceController {
  items: readonly ProcessList[] = []
  /** Time zone of the tasks' timestamps. */
  timezone: string | undefined

  constructor(list: TaskList) {
    makeObservable(this, {
      items: observableRef,
      timezone: observable,
      replaceList: action,
      toggleExpanded: action,
    })
    this.replaceList(list)
  }

  /** Shows the running tasks first. Tasks that the back end no longer lists are finished and follow below. */
  replaceList({ process_list = [], stencil_list = [], timezone }: TaskList): void {
    const find = (tasks: readonly ProcessList[], { task_id: id }: ProcessList) =>
      tasks.find((task) => task.task_id === id)
    const running = [...process_list, ...stencil_list].map((task) => {
      const isExpanded = task.is_expand || find(this.items, task)?.is_expand
      return isExpanded ? { ...task, is_expand: true } : task
    })
    const finished = this.items.filter((task) => !find(running, task))
    this.items = [...running, ...finished.map((task) => ({ ...task, isFinished: true }))]
    this.timezone = timezone
  }

  toggleExpanded(index: number): void {
    this.items = this.items.map((task, position) =>
      position === index ? { ...task, is_expand: !task.is_expand } : task,
    )
  }
}
