import type { Share } from './Share'

const shareUrls = {
  whatsapp: (text: string, url: string) =>
    `https://wa.me/?${new URLSearchParams({ text: [text, url].filter(Boolean).join(' ') })}`,
  x: (text: string, url: string) => `https://x.com/intent/post?${new URLSearchParams({ text, url })}`,
}

export const browserShare: Share = {
  canShare: (shared) => navigator.canShare?.(shared) ?? false,

  async openShareSheet(shared) {
    if (!browserShare.canShare(shared)) return false
    return navigator.share(shared).then(
      () => true,
      () => false,
    )
  },

  shareToApp(app, { text, url = '' }) {
    // Browsers open another app only right after a tap.
    if (navigator.userActivation?.isActive === false) return false
    // For Safari, that tap may be over all the same. It says so, but not with "noopener".
    const opened = window.open(shareUrls[app](text, url))
    if (opened) opened.opener = null
    return opened !== null
  },
}
