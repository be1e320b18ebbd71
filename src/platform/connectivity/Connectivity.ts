export type ConnectionKind = 'wifi' | 'mobile' | 'ethernet' | 'vpn' | 'bluetooth' | 'other' | 'none'

/** The device's network connections, of which several kinds can be active at once. */
export interface Connectivity {
  current(): Promise<ConnectionKind[]>
  /** Calls back on every change. Returns an unsubscribe function. */
  watch(listener: (kinds: ConnectionKind[]) => void): () => void
}
