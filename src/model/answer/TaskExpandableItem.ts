import { makeObservable, observable, observableRef, observableShallow } from 'mobx'
import type { RenderTask } from './RenderTask'
import type { SourceTag } from './SourceTag'

/** One step of the assistant's work on a task. */
export class TaskExpandableItem {
  readonly tasks: RenderTask[]
  sources: readonly SourceTag[] = []

  constructor(
    readonly title: string,
    tasks: RenderTask[] = [],
    /** Whether its content is shown. */
    public isExpanded = true,
  ) {
    this.tasks = tasks
    makeObservable(this, { tasks: observableShallow, sources: observableRef, isExpanded: observable })
  }
}
