/*
 * Pins down how links are classified and taken apart, as tables of a link and its expected result.
 * The cases with several markers in one path matter most, because they fix which marker wins.
 */
import { expect, test, vi } from 'vitest'
import { ScanResultUtil } from '../model/link/ScanResultUtil'
import { getLinkType, unwrapShortLink } from './GlobalAppLinkUtils'

test.each([
  ['zorvi://open/chat', 'singular'],
  ['zorvi://chat', 'singular'],
  ['https://a.test/chat', 'unknown'],
  ['https://a.test/g/x/referral/y', 'groupsShare'],
  ['https://a.test/referral/y/filter/z', 'referral'],
  ['zorvi://a/filter/z', 'templateShare'],
  ['HTTPS://a.test/g/x', 'unknown'],
])('getLinkType(%s) → %s', (link, type) => {
  expect(getLinkType(link)).toBe(type)
})

test('unwrapShortLink() returns the link within a campaign link, but only for the configured host', () => {
  const link = 'https://go.zorvi.test/x?_dl=zorvi%3A%2F%2Fopen%2Ffun'
  vi.stubEnv('VITE_ATTRIBUTION_LINK_HOST', 'go.zorvi.test')
  expect(unwrapShortLink(link)).toBe('zorvi://open/fun')
  expect(unwrapShortLink(link.replace('go.', 'no.'))).toContain('no.zorvi.test')
  vi.stubEnv('VITE_ATTRIBUTION_LINK_HOST', '')
  expect(unwrapShortLink(link)).toBe(link)
})

// The query, the fragment and spaces around the code are dropped, and /v/abc/g/def yields def. A
// game keeps both segments, a/b, while /g/ without a code counts as unknown.
test.each([
  ['https://a.test/g/abc?sender=7', 'ordinaryShare', 'abc'],
  ['https://a.test/g/ abc /#top', 'ordinaryShare', 'abc'],
  ['https://a.test/v/abc/g/def', 'ordinaryShare', 'def'],
  ['https://a.test/game/a/b', 'gameShare', 'a/b'],
  ['https://a.test/g/', 'unknown', ''],
  ['ftp://a.test/g/abc', 'unknown', ''],
  ['', 'unknown', ''],
])('getScanResult("%s") → %s with the code "%s"', (text, type, shareCode) => {
  expect(ScanResultUtil.getScanResult(text)).toMatchObject({ type, shareCode })
})

test('the link of a user card contains the user, and a group to chat in', () => {
  const userCard = ScanResultUtil.getScanResult('zorvi://open/userinfo/42?user_name=Ann%20B&group_id=7')
  expect(userCard).toEqual({ type: 'userInfoShare', shareCode: '42', userName: 'Ann B', groupId: '7' })
})
