import type { ImMessage } from '../../platform/im/ImClient'

/** The back end has changed a message: an answer that grows, reactions, a task that is done. */
export class MessageContentChanged {
  constructor(readonly message: ImMessage) {}
}
