import { Worker } from 'node:worker_threads'

/** What a thread's program posts for an order, which has this `id`. */
interface TaskResult<Made> {
  id: number
  made?: Made
  error?: string
}

interface PendingTask<Made> {
  resolve(made: Made): void
  reject(error: Error): void
}

/**
 * Work that would hold everybody up, in a thread of its own. It begins with the first order. When it breaks down, what it
 * was asked for is refused, and the next order begins another one.
 */
export class WorkerThread<Order extends object, Made> {
  private worker: Worker | undefined
  private readonly pendingTasks = new Map<number, PendingTask<Made>>()
  private taskCount = 0

  constructor(private readonly scriptUrl: URL) {}

  run(order: Order): Promise<Made> {
    return new Promise((resolve, reject) => {
      this.worker ??= this.startWorker()
      const id = this.taskCount++
      this.worker.postMessage({ ...order, id })
      this.worker.ref()
      this.pendingTasks.set(id, { resolve, reject })
    })
  }

  close(): void {
    // Nobody is left who could hear that it came to nothing.
    this.pendingTasks.clear()
    void this.worker?.terminate()
  }

  private startWorker(): Worker {
    const worker = new Worker(this.scriptUrl)
    worker.on('message', ({ id, made, error }: TaskResult<Made>) => {
      const order = this.pendingTasks.get(id)
      if (made) order?.resolve(made)
      else order?.reject(new Error(error))
      this.pendingTasks.delete(id)
      // Without work it keeps no process alive.
      if (!this.pendingTasks.size) worker.unref()
    })
    worker.on('error', (error) => console.error(`${this.scriptUrl} broke down:`, error))
    worker.on('exit', () => {
      this.worker = undefined
      for (const { reject } of this.pendingTasks.values())
        reject(new Error('The thread that was at it broke down'))
      this.pendingTasks.clear()
    })
    return worker
  }
}
