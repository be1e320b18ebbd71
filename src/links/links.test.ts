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
])('%s is a link of the kind %s', (link, type) => {
  expect(getLinkType(link)).toBe(type)
})

test('the short link of a campaign stands for the one that it carries', () => {
  const link = 'https://go.zorvi.test/x?_dl=zorvi%3A%2F%2Fopen%2Ffun'
  vi.stubEnv('VITE_ATTRIBUTION_LINK_HOST', 'go.zorvi.test')
  expect(unwrapShortLink(link)).toBe('zorvi://open/fun')
  expect(unwrapShortLink(link.replace('go.', 'no.'))).toContain('no.zorvi.test')
  vi.stubEnv('VITE_ATTRIBUTION_LINK_HOST', '')
  expect(unwrapShortLink(link)).toBe(link)
})

test.each([
  ['https://a.test/g/abc?sender=7', 'ordinaryShare', 'abc'],
  ['https://a.test/g/ abc /#top', 'ordinaryShare', 'abc'],
  ['https://a.test/v/abc/g/def', 'ordinaryShare', 'def'],
  ['https://a.test/game/a/b', 'gameShare', 'a/b'],
  ['https://a.test/g/', 'unknown', ''],
  ['ftp://a.test/g/abc', 'unknown', ''],
  ['', 'unknown', ''],
])('"%s" invites as %s with the code "%s"', (text, type, shareCode) => {
  expect(ScanResultUtil.getScanResult(text)).toMatchObject({ type, shareCode })
})

test('a person’s card names the person, and the group where they can be met', () => {
  const card = ScanResultUtil.getScanResult('zorvi://open/userinfo/42?user_name=Ann%20B&group_id=7')
  expect(card).toEqual({ type: 'userInfoShare', shareCode: '42', userName: 'Ann B', groupId: '7' })
})
