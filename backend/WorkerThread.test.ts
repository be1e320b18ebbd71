import { expect, test, vi } from 'vitest'
import { WorkerThread } from './WorkerThread'

test('a thread that breaks down takes along what it was asked for, and no later wish', async () => {
  vi.spyOn(console, 'error').mockReturnValueOnce()
  const program = `import { parentPort } from 'node:worker_threads'
    parentPort.on('message', ({ id, text }) => {
      if (text === 'break') throw new Error('As it was asked for')
      if (text === 'fail') parentPort.postMessage({ id, error: 'Too hard' })
      else parentPort.postMessage({ id, made: text.toUpperCase() })
    })`
  const thread = new WorkerThread<{ text: string }, string>(
    new URL(`data:text/javascript,${encodeURIComponent(program)}`),
  )
  const outcomes = await Promise.allSettled(['a', 'fail', 'break', 'b'].map((text) => thread.run({ text })))
  expect(outcomes.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'rejected', 'rejected'])
  expect(await thread.run({ text: 'c' })).toBe('C')
  thread.close()
})
