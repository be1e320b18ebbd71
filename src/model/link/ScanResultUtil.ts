export type AppScanLinkType = 'ordinaryShare' | 'memberShare' | 'userInfoShare' | 'gameShare' | 'unknown'

export interface ScanResult {
  type: AppScanLinkType
  /** The code of a group, or the id of a person; empty for what is unknown. */
  shareCode: string
  /** Of a person's card. */
  userName?: string | undefined
  /** Of a person's card: the group in which they can be met. */
  groupId?: string | undefined
}

/** The first that is found decides. */
const linkPathTypes = [
  ['/g/', 'ordinaryShare'],
  ['/v/', 'memberShare'],
  ['/userinfo/', 'userInfoShare'],
  ['/game/', 'gameShare'],
] as const

export const ScanResultUtil = {
  /** What a link that was scanned or opened means. Links of any host count: the product has had several. */
  getScanResult(text: string): ScanResult {
    if (!/^(https?|zorvi):\/\//.test(text)) return unknownLink
    for (const [marker, type] of linkPathTypes) {
      const rest = text.slice(text.indexOf(marker) + marker.length)
      if (!text.includes(marker) || rest === '') continue
      const shareCode = rest
        .split(/[?#]/)[0]!
        .trim()
        .replace(/[/\s]+$/, '')
      if (type !== 'userInfoShare') return { type, shareCode }
      const query = URL.canParse(text) ? new URL(text).searchParams : undefined
      const read = (name: string) => query?.get(name) ?? undefined
      return { type, shareCode, userName: read('user_name'), groupId: read('group_id') }
    }
    return unknownLink
  },
}

const unknownLink: ScanResult = { type: 'unknown', shareCode: '' }
