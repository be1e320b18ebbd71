// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { signInTestUser } from '../core/testing/signInTestUser'
import { localFiles } from '../platform/files/localFiles'
import { uploadAvatar } from './uploadAvatar'

test('a large profile picture gets minutes to upload on a slow line', async () => {
  signInTestUser('ana')
  const timeout = vi.spyOn(AbortSignal, 'timeout')
  const answer = { success: true, avatar_url: '/files/new.jpg' }
  vi.stubGlobal('fetch', async () => Response.json(answer))
  const photo = localFiles.add(new Blob([new Uint8Array(1_000_000)]), 'me.jpg')
  expect(await uploadAvatar(photo)).toBe(answer.avatar_url)
  expect(timeout.mock.calls[0]![0]).toBeGreaterThan(240_000)
})
