/*
 * Groups the output parts of one step with their sources in observable state.
 */
import { makeObservable, observable, observableRef, observableShallow } from 'mobx'
import type { RenderTask } from './RenderTask'
import type { SourceTag } from './SourceTag'

/** A step of a task, shown as an expandable section. */
export class TaskExpandableItem {
  readonly tasks: RenderTask[]
  sources: readonly SourceTag[] = []

  constructor(
    readonly title: string,
    tasks: RenderTask[] = [],
    public isExpanded = true,
  ) {
    this.tasks = tasks
    // `sources` must be replaced as a whole, because changes inside the array aren't tracked.
    makeObservable(this, { tasks: observableShallow, sources: observableRef, isExpanded: observable })
  }
}
