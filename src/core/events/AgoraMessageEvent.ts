import type { ImMessage } from '../../platform/im/ImClient'

/** A message has arrived, or the user's own message is waiting to be sent. */
export class AgoraMessageEvent {
  constructor(readonly message: ImMessage) {}
}
