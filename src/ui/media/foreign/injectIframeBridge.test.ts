/*
 * Checks that the script lands right after the doctype and whatever precedes it, or at the very
 * start if there is no doctype, and that the page's own text stays unchanged.
 */
import { expect, test } from 'vitest'
import { injectIframeBridge } from './injectIframeBridge'

test.each([
  ['<!DOCTYPE html><html>', '<!DOCTYPE html>', '<html>'],
  ['\uFEFF\n <!-- a > b --><!doctype html><p>', '\uFEFF\n <!-- a > b --><!doctype html>', '<p>'],
  ['<p>$& $1</p>', '', '<p>$& $1</p>'],
  ['<!-- never closed <p>', '', '<!-- never closed <p>'],
  ['', '', ''],
])('injects the script into %j between $1 and $2', (page, before, after) => {
  const [start, ...rest] = injectIframeBridge(page).split(/<script>[\s\S]*?<\/script>/)
  expect([start, rest.join('')]).toEqual([before, after])
})
