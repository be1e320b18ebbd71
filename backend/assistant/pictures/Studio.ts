import { Thread } from '../../Thread'

const mostKept = 200

/** Makes JPEGs of SVGs. */
export class Studio {
  private readonly thread = new Thread<{ svg: string; width: number }, Uint8Array>(
    new URL('./renderThread.mjs', import.meta.url),
  )
  private readonly made = new Map<string, Promise<Uint8Array>>()

  /** By its name a picture is known again; `draw` is only asked when it isn't. */
  picture(name: string, draw: () => string, width = 1200): Promise<Uint8Array> {
    const known = this.made.get(name)
    if (known) return known
    const picture = this.thread.make({ svg: draw(), width })
    this.made.set(name, picture)
    picture.catch(() => this.made.delete(name))
    if (this.made.size > mostKept) this.made.delete(this.made.keys().next().value!)
    return picture
  }

  close(): void {
    this.thread.close()
  }
}
