/*
 * Checks when notices appear, using a fake document with controllable visibility and a spy on the
 * snack bar.
 */
import { expect, test, vi } from 'vitest'
import { snackBar } from '../../core/feedback/SnackBar'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { groupRemovalNotices } from './groupRemovalNotices'

test('shows each notice once, as soon as the app is visible', () => {
  signInTestUser('ana')
  const show = vi.spyOn(snackBar, 'show')
  const shownTexts = () => show.mock.calls.map(([{ text }]) => text)
  const page = Object.assign(new EventTarget(), { visibilityState: 'hidden' })
  vi.stubGlobal('document', page)
  groupRemovalNotices.add('1', 'One')
  expect(shownTexts()).toEqual([])
  page.visibilityState = 'visible'
  page.dispatchEvent(new Event('visibilitychange'))
  expect(shownTexts()).toEqual(['One'])

  // Another tab gets the same event later.
  groupRemovalNotices.add('1', 'One')
  // Deletes the key, which still holds an empty text after the first notice. Otherwise, the next
  // add would show nothing.
  groupRemovalNotices.remove('1')
  groupRemovalNotices.add('1', 'One more time')
  expect(shownTexts()).toEqual(['One', 'One more time'])

  // The phone kills the app before it becomes visible.
  page.visibilityState = 'hidden'
  groupRemovalNotices.add('2', 'Two')
  // A new document stands for the restarted app. The notice can now only come from storage.
  vi.stubGlobal('document', { visibilityState: 'visible' })
  groupRemovalNotices.showPending()
  // The first call has emptied the stored text, so this one shows nothing.
  groupRemovalNotices.showPending()
  expect(shownTexts()).toEqual(['One', 'One more time', 'Two'])
  vi.unstubAllGlobals()
})
