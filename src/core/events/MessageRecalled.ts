import type { ImMessage } from '../../platform/im/ImClient'

/** The senders have recalled these messages. */
export class MessageRecalled {
  constructor(readonly messages: readonly ImMessage[]) {}
}
