import { Worker } from 'node:worker_threads'

/** Posted by the worker script for the job with this `id`. */
interface JobResult<Result> {
  id: number
  made?: Result
  error?: string
}

interface PendingJob<Result> {
  resolve(result: Result): void
  reject(error: Error): void
}

/**
 * Runs CPU-intensive jobs in a worker, which starts with the first job, to keep them from blocking the event loop. If
 * the worker crashes, all pending jobs are rejected, and the next job starts a new worker.
 */
export class WorkerThread<Job extends object, Result> {
  private worker: Worker | undefined
  private readonly pendingJobs = new Map<number, PendingJob<Result>>()
  private jobCount = 0

  constructor(private readonly scriptUrl: URL) {}

  run(job: Job): Promise<Result> {
    return new Promise((resolve, reject) => {
      this.worker ??= this.startWorker()
      const id = this.jobCount++
      this.worker.postMessage({ ...job, id })
      this.worker.ref()
      this.pendingJobs.set(id, { resolve, reject })
    })
  }

  close(): void {
    // Don't reject pending jobs: nobody handles the errors anymore.
    this.pendingJobs.clear()
    void this.worker?.terminate()
  }

  private startWorker(): Worker {
    const worker = new Worker(this.scriptUrl)
    worker.on('message', ({ id, made, error }: JobResult<Result>) => {
      const pendingJob = this.pendingJobs.get(id)
      if (made) pendingJob?.resolve(made)
      else pendingJob?.reject(new Error(error))
      this.pendingJobs.delete(id)
      // Let the process exit while the worker is idle.
      if (!this.pendingJobs.size) worker.unref()
    })
    worker.on('error', (error) => console.error(`Worker ${this.scriptUrl} crashed:`, error))
    worker.on('exit', () => {
      this.worker = undefined
      for (const { reject } of this.pendingJobs.values()) reject(new Error('The worker crashed'))
      this.pendingJobs.clear()
    })
    return worker
  }
}
