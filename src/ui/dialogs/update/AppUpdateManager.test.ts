// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { navigator } from '../../../core/navigator/Navigator'
import { fakeBackend } from '../../../core/testing/fakeBackend'
import { getUpdateInfo } from '../../../model/releaseEndpoints'
import { AppUpdateManager } from './AppUpdateManager'

/**
 * `as const` keeps the type of `kind` at 'page' instead of widening it to string.
 */
const route = (name: string) => ({ name, kind: 'page', render: () => null }) as const
/**
 * Names of the open routes, the bottom one first.
 */
const routes = () => navigator.stack.map(({ name }) => name)
const latest_version = { version_name: '9.0.0', download_url: 'https://zorvi.test' }

// The navigator is shared by the tests, so each starts again with a single page.
beforeEach(() => navigator.replaceAll(route('/Home')))

// The second row shows that `force_update` alone opens nothing without `has_new_version`, the
// third that a version without a download URL is ignored.
test.each([
  [{ has_new_version: true, latest_version }, ['/Home', '/UpdateInfoDialog']],
  [{ has_new_version: false, force_update: true, latest_version }, ['/Home']],
  [{ has_new_version: true, latest_version: { version_name: '9.0.0' } }, ['/Home']],
])('response %j → open pages %j', async (response, expected) => {
  fakeBackend([getUpdateInfo, () => response])
  // Two checks at the same time must lead to one dialog, not two.
  await Promise.all([AppUpdateManager.checkForUpdate(), AppUpdateManager.checkForUpdate()])
  expect(routes()).toEqual(expected)
})

test('a forced update closes all pages, and its dialog can neither be closed nor covered', async () => {
  fakeBackend([getUpdateInfo, () => ({ has_new_version: true, force_update: true, latest_version })])
  await AppUpdateManager.checkForUpdate()
  expect(routes()).toEqual(['/UpdateInfoDialog'])

  // Neither of the two ways to close the dialog may have an effect.
  navigator.closeTopOverlay()
  navigator.popToFirst()
  void navigator.push(route('/GroupChatMessagePage'))
  // `waitFor` repeats the check until it holds, so the pushed page may disappear with a delay.
  await vi.waitFor(() => expect(routes()).toEqual(['/UpdateInfoDialog']))
})
