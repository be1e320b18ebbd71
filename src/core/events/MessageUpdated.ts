import type { ImMessage } from '../../platform/im/ImClient'

/** The back end has changed a message: more of a streamed answer, a reaction, a finished task. */
export class MessageUpdated {
  constructor(readonly message: ImMessage) {}
}
