import { randomUUID } from 'node:crypto'
import type { Collection, Store } from '../Store'
import type { Language } from './languages/translations'
import type { SimulatedProblem } from './stream/buildProductProgress'

export interface Task {
  id: string
  groupId: string
  userId: string
  /** `MessagePayload.id` of the message that asked for the task. */
  questionId?: string
  title: string
  kind: 'product' | 'template'
  /** A `SearchType`: slides, design or research. */
  mode: number
  /** Also the id of the task's product and of its progress stream. */
  conversationId: string
  /** `MessagePayload.id` of the message that announced the task. Undefined before that. */
  startMessageId?: string
  startedAt: number
  /** The back end's origin for the user who asked, for URLs in messages. */
  origin: string
  /** Problem to simulate. */
  turn?: SimulatedProblem
  /** Language of the question. */
  language?: Language
  /** URL of the photo that a template edits. */
  photo?: string
}

export class RunningTasks {
  private readonly tasks: Collection<Task>

  constructor(store: Store) {
    this.tasks = store.collection('assistant.tasks')
  }

  all(): Task[] {
    return this.tasks.all()
  }

  /** Includes tasks that haven't been announced yet. */
  inGroup(groupId: string): Task[] {
    return this.all().filter((task) => task.groupId === groupId)
  }

  start(details: Omit<Task, 'id' | 'startedAt'>): Task {
    const task = { ...details, id: randomUUID(), startedAt: Date.now() }
    this.tasks.put(task.id, task)
    return task
  }

  markAnnounced(task: Task, startMessageId: string): Task {
    const announced = { ...task, startMessageId, startedAt: Date.now() }
    this.tasks.put(task.id, announced)
    return announced
  }

  isRunning({ id }: Task): boolean {
    return this.tasks.get(id) !== undefined
  }

  end(task: Task): void {
    this.tasks.delete(task.id)
  }
}
