import type { Share } from './Share'

const shareUrls = {
  whatsapp: (text: string, url: string) =>
    `https://wa.me/?${new URLSearchParams({ text: [text, url].filter(Boolean).join(' ') })}`,
  x: (text: string, url: string) => `https://x.com/intent/post?${new URLSearchParams({ text, url })}`,
}

export const browserShare: Share = {
  canShare: (content) => navigator.canShare?.(content) ?? false,

  async openShareSheet(content) {
    if (!browserShare.canShare(content)) return false
    return navigator.share(content).then(
      () => true,
      () => false,
    )
  },

  shareToApp(app, { text, url = '' }) {
    // Browsers only open another app right after a tap.
    if (navigator.userActivation?.isActive === false) return false
    // Safari may block the window anyway, and returns null then. With "noopener", the result would always be null.
    const opened = window.open(shareUrls[app](text, url))
    if (opened) opened.opener = null
    return opened !== null
  },
}
