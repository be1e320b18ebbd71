import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { takeTurn } from './withLock.mjs'

test('lets the next one wait for what a killed command has started, and no longer', async () => {
  const name = `test-${process.pid}`
  const done = join(mkdtempSync(join(tmpdir(), 'zorvi-')), 'done')
  const work = `console.log('begun'); setTimeout(() => fs.writeFileSync('${done}', ''), 300)`
  const command = `
    import { spawnSync } from 'node:child_process'
    import { takeTurn } from '${new URL('withLock.mjs', import.meta.url)}'
    const stdio = (turn) => ['ignore', 'inherit', 'inherit', turn]
    await takeTurn('${name}', (turn) => spawnSync(process.execPath, ['-e', ${JSON.stringify(work)}], { stdio: stdio(turn) }))`
  const first = spawn(process.execPath, ['--input-type=module', '-e', command])
  await once(first.stdout, 'data')
  first.kill('SIGKILL')

  expect(await takeTurn(name, () => existsSync(done))).toBe(true)
  expect(await takeTurn(name, () => 'at once')).toBe('at once')
})
