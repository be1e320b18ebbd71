import type { ImMessage } from '../../platform/im/ImClient'

/** A message has arrived in any group, or one of the user's own messages is waiting for a connection. */
export class AgoraMessageEvent {
  constructor(readonly message: ImMessage) {}
}
