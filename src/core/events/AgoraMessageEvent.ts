import type { ImMessage } from '../../platform/im/ImClient'

/** A message has arrived, in whichever group; or one of the user's own waits for a connection. */
export class AgoraMessageEvent {
  constructor(readonly message: ImMessage) {}
}
