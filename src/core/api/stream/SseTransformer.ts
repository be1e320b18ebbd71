/** A server-sent event. */
export interface SseEvent {
  id: string | undefined
  event: string
  data: string
}

/** Parses server-sent events from a stream of bytes that can be split anywhere. */
export class SseTransformer {
  private readonly decoder = new TextDecoder('utf-8', { fatal: true })
  /** The last line, until its line break arrives. */
  private incompleteLine = ''
  private data: string[] = []
  private event: string | undefined
  private id: string | undefined

  /** Returns the events that this chunk completes. Throws on invalid UTF-8. */
  decode(bytes: Uint8Array): SseEvent[] {
    return this.parseEvents(this.decoder.decode(bytes, { stream: true }))
  }

  /** Returns the last event at the end of the stream, because the empty line after it may be missing. */
  flush(): SseEvent[] {
    return this.parseEvents(`${this.decoder.decode()}\n\n`)
  }

  private parseEvents(text: string): SseEvent[] {
    const unparsedText = this.incompleteLine + text
    // A "\r" at the end may be the first half of "\r\n".
    const lines = unparsedText.split(/\r\n|\n|\r(?!$)/)
    this.incompleteLine = lines.pop()!
    return lines.flatMap((line) => this.parseLine(line) ?? [])
  }

  /** An empty line ends the event. All other lines add to it. */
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
