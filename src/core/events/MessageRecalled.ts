import type { ImMessage } from '../../platform/im/ImClient'

/** Their writers have taken these messages back. */
export class MessageRecalled {
  constructor(readonly messages: readonly ImMessage[]) {}
}
