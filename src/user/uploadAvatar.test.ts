// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { signInTestUser } from '../core/testing/signInTestUser'
import { localFiles } from '../platform/files/localFiles'
import { uploadAvatar } from './uploadAvatar'

test('a 1 MB avatar has more than four minutes to upload', async () => {
  signInTestUser('ana')
  const timeout = vi.spyOn(AbortSignal, 'timeout')
  const response = { success: true, avatar_url: '/files/new.jpg' }
  // Response.json defaults to status 200, which uploadAvatar requires besides success: true.
  vi.stubGlobal('fetch', async () => Response.json(response))
  const photo = localFiles.add(new Blob([new Uint8Array(1_000_000)]), 'me.jpg')
  expect(await uploadAvatar(photo)).toBe(response.avatar_url)
  // The first argument of the first call is the delay in milliseconds: 4 × 60 × 1000 = 240,000.
  expect(timeout.mock.calls[0]![0]).toBeGreaterThan(240_000)
})
