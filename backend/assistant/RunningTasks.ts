import { randomUUID } from 'node:crypto'
import type { Collection, Store } from '../Store'
import type { Language } from './languages/translations'
import type { SimulatedProblem } from './stream/buildProductProgress'

export interface Task {
  id: string
  groupId: string
  userId: string
  /** The back end's id of the message that asked for it. */
  questionId?: string
  title: string
  kind: 'product' | 'template'
  /** 3 slides, 4 design, 6 research. */
  mode: number
  conversationId: string
  /** The back end's id of the message that announced it. Until then it is only promised. */
  startMessageId?: string
  startedAt: number
  /** Where people reached the back end when they asked. */
  origin: string
  turn?: SimulatedProblem
  /** Of the question. */
  language?: Language
  /** What a template makes its picture of. */
  photo?: string
}

/** What the assistant is working on, by group. */
export class RunningTasks {
  private readonly tasks: Collection<Task>

  constructor(store: Store) {
    this.tasks = store.collection('assistant.tasks')
  }

  all(): Task[] {
    return this.tasks.all()
  }

  /** The promised ones, too. */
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
