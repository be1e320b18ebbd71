import { Worker } from 'node:worker_threads'

/** Posted by the worker script for the task with this `id`. */
interface TaskResult<Result> {
  id: number
  made?: Result
  error?: string
}

interface PendingTask<Result> {
  resolve(result: Result): void
  reject(error: Error): void
}

/**
 * Runs CPU-intensive tasks in a worker, which starts with the first task, to keep them from blocking the event loop. If
 * the worker crashes, all pending tasks are rejected, and the next task starts a new worker.
 */
export class WorkerThread<Task extends object, Result> {
  private worker: Worker | undefined
  private readonly pendingTasks = new Map<number, PendingTask<Result>>()
  private taskCount = 0

  constructor(private readonly scriptUrl: URL) {}

  run(task: Task): Promise<Result> {
    return new Promise((resolve, reject) => {
      this.worker ??= this.startWorker()
      const id = this.taskCount++
      this.worker.postMessage({ ...task, id })
      this.worker.ref()
      this.pendingTasks.set(id, { resolve, reject })
    })
  }

  close(): void {
    // Don't reject pending tasks: nobody handles the errors anymore.
    this.pendingTasks.clear()
    void this.worker?.terminate()
  }

  private startWorker(): Worker {
    const worker = new Worker(this.scriptUrl)
    worker.on('message', ({ id, made, error }: TaskResult<Result>) => {
      const pendingTask = this.pendingTasks.get(id)
      if (made) pendingTask?.resolve(made)
      else pendingTask?.reject(new Error(error))
      this.pendingTasks.delete(id)
      // Let the process exit while the worker is idle.
      if (!this.pendingTasks.size) worker.unref()
    })
    worker.on('error', (error) => console.error(`Worker ${this.scriptUrl} crashed:`, error))
    worker.on('exit', () => {
      this.worker = undefined
      for (const { reject } of this.pendingTasks.values()) reject(new Error('The worker crashed'))
      this.pendingTasks.clear()
    })
    return worker
  }
}
