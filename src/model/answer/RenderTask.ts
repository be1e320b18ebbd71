import { makeObservable, observable } from 'mobx'

/** Types of content with their own view. All others are rendered as Markdown, like `message`. */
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

/** A part of the assistant's output in one step of a task. */
export class RenderTask {
  constructor(
    /** Grows while the answer is streaming. */
    public content: string,
    readonly type: StreamMessageTypeEnum = 'message',
    /** The agent that wrote the content, such as "planner". */
    readonly agentName = '',
  ) {
    makeObservable(this, { content: observable })
  }
}
