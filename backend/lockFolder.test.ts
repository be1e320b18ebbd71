/*
 * Checks that a folder can be locked once, and that missing socket support doesn't prevent
 * starting.
 */
import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { lockFolder } from './lockFolder'

test('locks a folder for one process, even if a killed process left its socket behind', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'zorvi-'))
  // A plain file refuses connections, like a dead socket.
  writeFileSync(join(folder, 'in-use'), 'left behind')
  expect(await lockFolder(folder)).toBe(true)
  // The first call's server is still listening.
  expect(await lockFolder(folder)).toBe(false)
})

test('allows starting in a folder that doesn’t support sockets', async () => {
  expect(await lockFolder('/proc')).toBe(true)
})
