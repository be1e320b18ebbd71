/*
 * Checks which media URLs `requireOwnMedia` accepts, rewrites or refuses, and that ordinary links
 * stay untouched.
 */
import { expect, test } from 'vitest'
import { requireOwnMedia } from './requireOwnMedia'

const publicUrl = 'https://zorvi.test'
const photo = (attachment_thumbail_url: unknown) => ({ attachments: [{ attachment_thumbail_url }] })

// Absolute URLs under `/files/` get the public host, whatever host they had; relative and empty
// ones stay as they are.
test.each([
  ['http://localhost:5173/files/1.jpg', 'https://zorvi.test/files/1.jpg'],
  ['https://zorvi.test/files/1.jpg', 'https://zorvi.test/files/1.jpg'],
  ['https://former-address.test/files/1.jpg', 'https://zorvi.test/files/1.jpg'],
  ['/files/1.jpg', '/files/1.jpg'],
  ['', ''],
])('accepts a photo at "%s" and sends "%s"', (url, sentUrl) => {
  expect(requireOwnMedia(photo(url), publicUrl)).toEqual(photo(sentUrl))
})

const elsewhere = 'https://elsewhere.test/1.png'

test.each<[string, object]>([
  ['a thumbnail', photo(elsewhere)],
  ['a thumbnail in a list', photo([elsewhere])],
  ['a thumbnail without a scheme', photo('//elsewhere.test/1.png')],
  ['a thumbnail whose host looks like ours', photo('https://zorvi.test@elsewhere.test/1.png')],
  ['an SVG image as a data URL', photo('data:image/svg+xml,<svg/>')],
  ['an image of a report', { payload: { imgs_url: [{ url: elsewhere }] } }],
  ['the result of a template', { payload: { output_params: { result: { first_frame: elsewhere } } } }],
  ['a sample of a template', { payload: { template_dict: JSON.stringify([{ uri: elsewhere }]) } }],
])('refuses %s from elsewhere', (_, fields) => {
  expect(() => requireOwnMedia(fields, publicUrl)).toThrow('another website')
})

test('keeps links to other websites', () => {
  // None of these keys counts as media: `shareUrl` has a capital "U" and no underscore before it.
  const fields = { content: elsewhere, payload: { shareUrl: elsewhere, title: elsewhere } }
  expect(requireOwnMedia(fields, publicUrl)).toEqual(fields)
})
