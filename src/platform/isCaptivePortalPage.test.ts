/*
 * Runs the check on responses whose body stream is still open, then confirms that the whole body
 * can be read.
 */
import { expect, test } from 'vitest'
import { isCaptivePortalPage } from './isCaptivePortalPage'

test.each([
  ['an HTML page', ['\n', '<!doctype html>'], 200, true],
  ['JSON sent as text/html', ['{"a":1}'], 200, false],
  ['an event stream sent as text/html', ['\n', 'data: <a>\n\n'], 200, false],
  ['an HTML error page', ['<!doctype html>'], 404, false],
])('takes %s for a captive portal: $3', async (_, chunks, status, expected) => {
  const { readable, writable } = new TransformStream<string, string>()
  const writer = writable.getWriter()
  // Not awaited, because a write may not settle until the body is read, which starts further down.
  // A first chunk with only a line break makes the check read a second one.
  for (const chunk of chunks) void writer.write(chunk)
  const headers = { 'Content-Type': 'text/html; charset=utf-8' }
  const response = new Response(readable.pipeThrough(new TextEncoderStream()), { status, headers })

  // Resolves before the body has ended, and leaves the response readable.
  expect(await isCaptivePortalPage(response)).toBe(expected)
  void writer.close()
  expect(await response.text()).toBe(chunks.join(''))
})
