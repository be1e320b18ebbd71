import type { ConnectionKind } from '../../platform/connectivity/Connectivity'

/**
 * True for any kind of connection, because phones can be connected by cable, and some browsers don't report the kind.
 */
export const isOnline = (kinds: readonly ConnectionKind[]): boolean => kinds.some((kind) => kind !== 'none')

/** The phone has a different kind of connection now, or none. */
export class NetworkStatusEvent {
  constructor(readonly results: readonly ConnectionKind[]) {}
}
