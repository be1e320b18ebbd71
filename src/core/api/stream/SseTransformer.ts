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
  private incompleteLine = ''
  private data: string[] = []
  private event: string | undefined
  private id: string | undefined

  /** The events that are whole with this piece. Throws when it is no UTF-8. */
  decode(bytes: Uint8Array): SseEvent[] {
    return this.parseEvents(this.decoder.decode(bytes, { stream: true }))
  }

  /** The last event may lack the empty line after it. */
  flush(): SseEvent[] {
    return this.parseEvents(`${this.decoder.decode()}\n\n`)
  }

  private parseEvents(text: string): SseEvent[] {
    const whole = this.incompleteLine + text
    // A line feed that belongs to a return at the end may still be on its way.
    const lines = whole.split(/\r\n|\n|\r(?!$)/)
    this.incompleteLine = lines.pop()!
    return lines.flatMap((line) => this.parseLine(line) ?? [])
  }

  private parseLine(line: string): SseEvent | undefined {
    if (line === '') return this.finishEvent()
    const [, name, value = ''] = /^([^:]*)(?:: ?(.*))?$/s.exec(line)!
    if (name === 'data') this.data.push(value)
    if (name === 'event') this.event = value
    if (name === 'id' && !value.includes('\0')) this.id = value
    return undefined
  }

  private finishEvent(): SseEvent | undefined {
    const { data, event = 'message', id } = this
    this.data = []
    this.event = undefined
    this.id = undefined
    return data.length > 0 ? { id, event, data: data.join('\n') } : undefined
  }
}
