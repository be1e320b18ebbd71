import { WorkerThread } from '../../WorkerThread'

const maxCached = 200

/** Renders SVGs as JPEGs in a worker thread. */
export class SvgRenderer {
  private readonly thread = new WorkerThread<{ svg: string; width: number }, Uint8Array>(
    new URL('./renderThread.mjs', import.meta.url),
  )
  private readonly cache = new Map<string, Promise<Uint8Array>>()

  /** Only calls `draw` if no image with this name is cached. */
  renderJpeg(name: string, draw: () => string, width = 1200): Promise<Uint8Array> {
    const cachedImage = this.cache.get(name)
    if (cachedImage) return cachedImage
    const image = this.thread.run({ svg: draw(), width })
    this.cache.set(name, image)
    image.catch(() => this.cache.delete(name))
    if (this.cache.size > maxCached) this.cache.delete(this.cache.keys().next().value!)
    return image
  }

  close(): void {
    this.thread.close()
  }
}
