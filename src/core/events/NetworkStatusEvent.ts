import type { ConnectionKind } from '../../platform/connectivity/Connectivity'

/** The phone is connected in another way than before, or no longer. */
export class NetworkStatusEvent {
  constructor(readonly results: readonly ConnectionKind[]) {}
}
