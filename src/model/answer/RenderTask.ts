import { makeObservable, observable } from 'mobx'

/** The kinds of content that have a look of their own; all others are Markdown, as `message` is. */
const messageTypes = [
  'message',
  'error',
  'search_urls',
  'search_web',
  'search_image',
  'plan_schedule',
  'slide_design',
] as const
export type StreamMessageTypeEnum = (typeof messageTypes)[number]

export const toStreamMessageType = (name: string | undefined): StreamMessageTypeEnum =>
  messageTypes.find((kind) => kind === name) ?? 'message'

/** A piece of what the assistant has produced in one step. */
export class RenderTask {
  constructor(
    /** Grows while the assistant writes. */
    public content: string,
    readonly type: StreamMessageTypeEnum = 'message',
    /** Who of the assistant's helpers wrote it, as "planner". */
    readonly agentName = '',
  ) {
    makeObservable(this, { content: observable })
  }
}
