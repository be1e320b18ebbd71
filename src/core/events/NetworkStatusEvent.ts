import type { ConnectionKind } from '../../platform/connectivity/Connectivity'

/** Any kind will do: some phones hang on a cable, and some don't say. */
export const isOnline = (kinds: readonly ConnectionKind[]): boolean => kinds.some((kind) => kind !== 'none')

/** The phone is connected in another way than before, or no longer. */
export class NetworkStatusEvent {
  constructor(readonly results: readonly ConnectionKind[]) {}
}
