export type AppScanLinkType = 'ordinaryShare' | 'memberShare' | 'userInfoShare' | 'gameShare' | 'unknown'

export interface ScanResult {
  type: AppScanLinkType
  /** Code of a group or game, or a user's id. Empty for unknown links. */
  shareCode: string
  /** Only for profile links. */
  userName?: string | undefined
  /** Only for profile links: an existing group in which to chat with the user. */
  groupId?: string | undefined
}

/** The first match wins. */
const linkPathTypes = [
  ['/g/', 'ordinaryShare'],
  ['/v/', 'memberShare'],
  ['/userinfo/', 'userInfoShare'],
  ['/game/', 'gameShare'],
] as const

export const ScanResultUtil = {
  /** Parses a link that was scanned or opened. Accepts any host, because Zorvi has had several domains. */
  getScanResult(link: string): ScanResult {
    if (!/^(https?|zorvi):\/\//.test(link)) return unknownLink
    for (const [marker, type] of linkPathTypes) {
      if (!link.includes(marker)) continue
      const afterMarker = link.slice(link.indexOf(marker) + marker.length)
      if (afterMarker === '') continue
      const shareCode = afterMarker
        .split(/[?#]/)[0]!
        .trim()
        .replace(/[/\s]+$/, '')
      if (type !== 'userInfoShare') return { type, shareCode }
      const query = URL.canParse(link) ? new URL(link).searchParams : undefined
      const readParameter = (name: string) => query?.get(name) ?? undefined
      return { type, shareCode, userName: readParameter('user_name'), groupId: readParameter('group_id') }
    }
    return unknownLink
  },
}

const unknownLink: ScanResult = { type: 'unknown', shareCode: '' }
