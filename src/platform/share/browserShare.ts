import type { Share } from './Share'

const addresses = {
  whatsapp: (text: string, url: string) =>
    `https://wa.me/?${new URLSearchParams({ text: [text, url].filter(Boolean).join(' ') })}`,
  x: (text: string, url: string) => `https://x.com/intent/post?${new URLSearchParams({ text, url })}`,
}

export const browserShare: Share = {
  canShare: (shared) => navigator.canShare?.(shared) ?? false,

  async withAnyApp(shared) {
    if (!browserShare.canShare(shared)) return false
    return navigator.share(shared).then(
      () => true,
      () => false,
    )
  },

  withApp(app, { text, url = '' }) {
    // Browsers open another app only right after a tap, and don't say so.
    if (navigator.userActivation?.isActive === false) return false
    const link = document.createElement('a')
    Object.assign(link, { href: addresses[app](text, url), target: '_blank', rel: 'noopener noreferrer' })
    link.click()
    return true
  },
}
