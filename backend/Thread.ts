import { Worker } from 'node:worker_threads'

/** What a thread's program posts for an order, which has this `id`. */
interface Outcome<Made> {
  id: number
  made?: Made
  error?: string
}

interface Waiting<Made> {
  resolve(made: Made): void
  reject(error: Error): void
}

/**
 * Work that would hold everybody up, in a thread of its own. It begins with the first order. When it breaks down, what it
 * was asked for is refused, and the next order begins another one.
 */
export class Thread<Order extends object, Made> {
  private worker: Worker | undefined
  private readonly waiting = new Map<number, Waiting<Made>>()
  private orders = 0

  constructor(private readonly program: URL) {}

  make(order: Order): Promise<Made> {
    return new Promise((resolve, reject) => {
      this.worker ??= this.open()
      const id = this.orders++
      this.worker.postMessage({ ...order, id })
      this.worker.ref()
      this.waiting.set(id, { resolve, reject })
    })
  }

  close(): void {
    // Nobody is left who could hear that it came to nothing.
    this.waiting.clear()
    void this.worker?.terminate()
  }

  private open(): Worker {
    const worker = new Worker(this.program)
    worker.on('message', ({ id, made, error }: Outcome<Made>) => {
      const order = this.waiting.get(id)
      if (made) order?.resolve(made)
      else order?.reject(new Error(error))
      this.waiting.delete(id)
      // Without work it keeps no process alive.
      if (!this.waiting.size) worker.unref()
    })
    worker.on('error', (error) => console.error(`${this.program} broke down:`, error))
    worker.on('exit', () => {
      this.worker = undefined
      for (const { reject } of this.waiting.values())
        reject(new Error('The thread that was at it broke down'))
      this.waiting.clear()
    })
    return worker
  }
}
