import { action, makeObservable, observable, observableRef } from 'mobx'
import type { ProcessList } from '../../model/task/ProcessList'
import type { TaskList } from '../../model/task/TaskList'

/** The cards of the task page. A task that has ended stays there until the page is closed. */
export class TaskSourceController {
  items: readonly ProcessList[] = []
  /** In which the tasks' times are written. */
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

  /** Running tasks first, as the back end lists them, then those that it lists no longer. */
  replaceList({ process_list = [], stencil_list = [], timezone }: TaskList): void {
    const find = (tasks: readonly ProcessList[], { task_id: id }: ProcessList) =>
      tasks.find((task) => task.task_id === id)
    const running = [...process_list, ...stencil_list].map((task) => {
      const isExpanded = task.is_expand || find(this.items, task)?.is_expand
      return isExpanded ? { ...task, is_expand: true } : task
    })
    const ended = this.items.filter((task) => !find(running, task))
    this.items = [...running, ...ended.map((task) => ({ ...task, isFinished: true }))]
    this.timezone = timezone
  }

  toggleExpanded(index: number): void {
    this.items = this.items.map((task, place) =>
      place === index ? { ...task, is_expand: !task.is_expand } : task,
    )
  }
}
