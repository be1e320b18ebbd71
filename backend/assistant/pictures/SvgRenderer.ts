import { WorkerThread } from '../../WorkerThread'

const maxCached = 200

/** Makes JPEGs of SVGs. */
export class SvgRenderer {
  private readonly thread = new WorkerThread<{ svg: string; width: number }, Uint8Array>(
    new URL('./renderThread.mjs', import.meta.url),
  )
  private readonly cache = new Map<string, Promise<Uint8Array>>()

  /** By its name a picture is known again; `draw` is only asked when it isn't. */
  renderJpeg(name: string, draw: () => string, width = 1200): Promise<Uint8Array> {
    const known = this.cache.get(name)
    if (known) return known
    const picture = this.thread.run({ svg: draw(), width })
    this.cache.set(name, picture)
    picture.catch(() => this.cache.delete(name))
    if (this.cache.size > maxCached) this.cache.delete(this.cache.keys().next().value!)
    return picture
  }

  close(): void {
    this.thread.close()
  }
}
