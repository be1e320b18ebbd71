/*
 * Checks that the lock lasts as long as any process has its socket open, not just the process that
 * took it.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { withLock } from './withLock.mjs'

test('keeps the lock of a killed command until its child process exits', async () => {
  const lockName = `test-${process.pid}`
  const outputFile = join(mkdtempSync(join(tmpdir(), 'zorvi-')), 'done')
  const childCode = `console.log('begun'); setTimeout(() => fs.writeFileSync('${outputFile}', ''), 300)`
  const commandCode = `
    import { spawnSync } from 'node:child_process'
    import { withLock } from '${new URL('withLock.mjs', import.meta.url)}'
    const stdio = (lockFd) => ['ignore', 'inherit', 'inherit', lockFd]
    await withLock('${lockName}', (lockFd) => spawnSync(process.execPath, ['-e', ${JSON.stringify(childCode)}], { stdio: stdio(lockFd) }))`
  const command = spawn(process.execPath, ['--input-type=module', '-e', commandCode])
  // The child prints only after the command has taken the lock, so the kill can't come too early.
  await once(command.stdout, 'data')
  command.kill('SIGKILL')

  // The child writes the file after 300 ms, so finding it shows that `withLock` waited.
  expect(await withLock(lockName, () => existsSync(outputFile))).toBe(true)
  // The killed command's socket file, number 0, is still there but stale, so number 1 is used.
  expect(await withLock(lockName, () => 'at once')).toBe('at once')
})
