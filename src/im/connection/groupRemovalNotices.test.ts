import { expect, test, vi } from 'vitest'
import { snackBar } from '../../core/feedback/SnackBar'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { groupRemovalNotices } from './groupRemovalNotices'

test('who is removed from a group while nobody looks hears of it later, and once', () => {
  signInTestUser('ana')
  const show = vi.spyOn(snackBar, 'show')
  const told = () => show.mock.calls.map(([{ text }]) => text)
  const page = Object.assign(new EventTarget(), { visibilityState: 'hidden' })
  vi.stubGlobal('document', page)
  groupRemovalNotices.add('1', 'One')
  expect(told()).toEqual([])
  page.visibilityState = 'visible'
  page.dispatchEvent(new Event('visibilitychange'))
  expect(told()).toEqual(['One'])

  // Another tab hears of it later.
  groupRemovalNotices.add('1', 'One')
  groupRemovalNotices.remove('1')
  groupRemovalNotices.add('1', 'One more time')
  expect(told()).toEqual(['One', 'One more time'])

  // The phone stops the app before anybody looks.
  page.visibilityState = 'hidden'
  groupRemovalNotices.add('2', 'Two')
  vi.stubGlobal('document', { visibilityState: 'visible' })
  groupRemovalNotices.showPending()
  groupRemovalNotices.showPending()
  expect(told()).toEqual(['One', 'One more time', 'Two'])
  vi.unstubAllGlobals()
})
