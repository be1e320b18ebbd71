import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { lockFolder } from './lockFolder'

test('gives a folder to one process only, but also after one that was killed', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'zorvi-'))
  writeFileSync(join(folder, 'in-use'), 'left behind')
  expect(await lockFolder(folder)).toBe(true)
  expect(await lockFolder(folder)).toBe(false)
})

test('a disk that holds no sockets keeps nobody from starting', async () => {
  expect(await lockFolder('/proc')).toBe(true)
})
