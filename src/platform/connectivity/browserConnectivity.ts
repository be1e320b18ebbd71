import type { ConnectionKind, Connectivity } from './Connectivity'

/** Chromium on Android names the connection; elsewhere the browser only knows whether there is one. */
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

function currentKinds(): ConnectionKind[] {
  if (!navigator.onLine) return ['none']
  return [kinds[connection()?.type ?? ''] ?? 'wifi']
}

export const browserConnectivity: Connectivity = {
  current: async () => currentKinds(),

  watch(listener) {
    // A short break may be over when the browser tells of it, and is one all the same.
    const report = ({ type }: Event) => listener(type === 'offline' ? ['none'] : currentKinds())
    const stop = new AbortController()
    for (const name of ['online', 'offline']) window.addEventListener(name, report, { signal: stop.signal })
    connection()?.addEventListener('change', report, { signal: stop.signal })
    return () => stop.abort()
  },
}
