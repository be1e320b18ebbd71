export type ConnectionKind = 'wifi' | 'mobile' | 'ethernet' | 'vpn' | 'bluetooth' | 'other' | 'none'

/** How the phone is connected. Several kinds at once are possible. */
export interface Connectivity {
  current(): Promise<ConnectionKind[]>
  /** Reports every change; returns the way to stop. */
  watch(listener: (kinds: ConnectionKind[]) => void): () => void
}
