import { Worker } from 'node:worker_threads'

const mostKept = 200

interface Order {
  resolve(jpeg: Uint8Array): void
  reject(error: Error): void
}

/** Makes JPEGs of SVGs, in a thread of its own that begins with the first one. */
export class Studio {
  private worker: Worker | undefined
  private readonly waiting = new Map<number, Order>()
  private readonly made = new Map<string, Promise<Uint8Array>>()
  private orders = 0

  /** By its name a picture is known again; `draw` is only asked when it isn't. */
  picture(name: string, draw: () => string, width = 1200): Promise<Uint8Array> {
    const known = this.made.get(name)
    if (known) return known
    const picture = this.render(draw(), width)
    this.made.set(name, picture)
    picture.catch(() => this.made.delete(name))
    if (this.made.size > mostKept) this.made.delete(this.made.keys().next().value!)
    return picture
  }

  close(): void {
    void this.worker?.terminate()
  }

  private render(svg: string, width: number): Promise<Uint8Array> {
    this.worker ??= this.open()
    const id = this.orders++
    return new Promise((resolve, reject) => {
      this.waiting.set(id, { resolve, reject })
      this.worker!.ref()
      this.worker!.postMessage({ id, svg, width })
    })
  }

  private open(): Worker {
    const worker = new Worker(new URL('./renderThread.mjs', import.meta.url))
    worker.on('message', ({ id, jpeg, error }) => {
      const picture = this.waiting.get(id)
      if (jpeg) picture?.resolve(jpeg)
      else picture?.reject(new Error(`A picture could not be drawn: ${error}`))
      this.waiting.delete(id)
      // Without work it keeps no process alive.
      if (!this.waiting.size) worker.unref()
    })
    return worker
  }
}
