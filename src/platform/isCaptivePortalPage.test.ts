import { expect, test } from 'vitest'
import { isCaptivePortalPage } from './isCaptivePortalPage'

test.each([
  ['the page of a network', ['\n', '<!doctype html>'], 200, true],
  ['an answer that is called a page', ['{"a":1}'], 200, false],
  ['a stream that is called a page', ['\n', 'data: <a>\n\n'], 200, false],
  ['the page of a refusal', ['<!doctype html>'], 404, false],
])('%s', async (_, pieces, status, expected) => {
  const { readable, writable } = new TransformStream<string, string>()
  const writer = writable.getWriter()
  for (const piece of pieces) void writer.write(piece)
  const headers = { 'Content-Type': 'text/html; charset=utf-8' }
  const reply = new Response(readable.pipeThrough(new TextEncoderStream()), { status, headers })

  // It tells before its end, and can be read to there.
  expect(await isCaptivePortalPage(reply)).toBe(expected)
  void writer.close()
  expect(await reply.text()).toBe(pieces.join(''))
})
