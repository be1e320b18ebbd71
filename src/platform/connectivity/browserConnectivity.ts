import type { ConnectionKind, Connectivity } from './Connectivity'

/** `type` only exists in Chromium on Android. Other browsers only know whether they are online. */
type Connection = EventTarget & { type?: string }

const kinds: Record<string, ConnectionKind> = {
  wifi: 'wifi',
  cellular: 'mobile',
  wimax: 'mobile',
  ethernet: 'ethernet',
  bluetooth: 'bluetooth',
  other: 'other',
  none: 'none',
}

const connection = () => (navigator as { connection?: Connection }).connection

/** Assumes Wi-Fi if the browser doesn't reveal the type of the connection. */
function currentKinds(): ConnectionKind[] {
  if (!navigator.onLine) return ['none']
  return [kinds[connection()?.type ?? ''] ?? 'wifi']
}

export const browserConnectivity: Connectivity = {
  current: async () => currentKinds(),

  watch(listener) {
    // Report short interruptions, too: the browser may be online again by the time the `offline` event fires.
    const handleChange = ({ type }: Event) => listener(type === 'offline' ? ['none'] : currentKinds())
    const abortController = new AbortController()
    for (const name of ['online', 'offline'])
      window.addEventListener(name, handleChange, { signal: abortController.signal })
    connection()?.addEventListener('change', handleChange, { signal: abortController.signal })
    return () => abortController.abort()
  },
}
