/** One event as the back end sends it. */
export interface SseEvent {
  id: string | undefined
  event: string
  data: string
}

/** Cuts the bytes of an answer, in whatever pieces they arrive, into server-sent events. */
export class SseTransformer {
  private readonly decoder = new TextDecoder('utf-8', { fatal: true })
  /** A line whose end hasn't arrived. */
  private rest = ''
  private data: string[] = []
  private event: string | undefined
  private id: string | undefined

  /** The events that are whole with this piece. Throws when it is no UTF-8. */
  read(bytes: Uint8Array): SseEvent[] {
    return this.eventsIn(this.decoder.decode(bytes, { stream: true }))
  }

  /** The last event may lack the empty line after it. */
  end(): SseEvent[] {
    return this.eventsIn(`${this.decoder.decode()}\n\n`)
  }

  private eventsIn(text: string): SseEvent[] {
    const whole = this.rest + text
    // A line feed that belongs to a return at the end may still be on its way.
    const lines = whole.split(/\r\n|\n|\r(?!$)/)
    this.rest = lines.pop()!
    return lines.flatMap((line) => this.take(line) ?? [])
  }

  private take(line: string): SseEvent | undefined {
    if (line === '') return this.finish()
    const [, name, value = ''] = /^([^:]*)(?:: ?(.*))?$/s.exec(line)!
    if (name === 'data') this.data.push(value)
    if (name === 'event') this.event = value
    if (name === 'id' && !value.includes('\0')) this.id = value
    return undefined
  }

  private finish(): SseEvent | undefined {
    const { data, event = 'message', id } = this
    this.data = []
    this.event = undefined
    this.id = undefined
    return data.length > 0 ? { id, event, data: data.join('\n') } : undefined
  }
}
