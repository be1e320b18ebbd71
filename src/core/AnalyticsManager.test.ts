// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { AnalyticsManager } from './AnalyticsManager'
import { FirebaseService } from './analytics/FirebaseService'
import { SingularService } from './analytics/SingularService'
import { navigator, type Route } from './navigator/Navigator'

test('sends events to each service in its own format, even if another service throws', () => {
  // Both services write here, so the expected list also shows the order between them: registration
  // order, Singular first.
  const calls: unknown[][] = []
  const analytics = new AnalyticsManager()
  analytics.register('singular', () => {
    const record = (...args: unknown[]) => {
      calls.push(['singular', ...args])
      // Thrown after recording, so that each call is listed and Firebase's entries prove that the
      // error was caught.
      throw new Error('broken')
    }
    return new SingularService({ trackEvent: record, setCustomUserId: record })
  })
  analytics.register('firebase', () => {
    const record = (...args: unknown[]) => void calls.push(['firebase', ...args])
    return new FirebaseService({ logEvent: record, setUserId: record }, undefined)
  })

  // One value of each kind: Singular gets the object as it is, while Firebase gets the list as the
  // string `[1]` and no null.
  const params = { type: 'work', list: [1], none: null }
  analytics.event(AnalyticEvent.workShare, params)
  analytics.event(AnalyticEvent.googleAccountLogin, { type: 'x' })
  // Without its null, nothing is left, so Firebase gets undefined instead of an empty object.
  analytics.event(AnalyticEvent.gameInvite, { none: null })
  analytics.eventTo(['singular'], AnalyticEvent.loginEmailBack)
  analytics.setUserId('')

  expect(calls).toEqual([
    ['singular', 'work_share', params],
    ['firebase', 'work_share', { type: 'work', list: '[1]' }],
    ['singular', 'google_account_login', { type: 'x' }],
    ['firebase', 'login', { method: 'google' }],
    ['singular', 'game_invite', { none: null }],
    ['firebase', 'game_invite', undefined],
    ['singular', 'mail_page _back', undefined],
    ['singular', ''],
  ])
})

test('reports each page that comes to the front as a screen view, but not the dialogs above it', () => {
  const events: unknown[] = []
  const logEvent = (name: string, params?: object) => void events.push([name, params])
  // Constructing the service is enough to have it follow the navigator, so this must come before
  // the first navigation.
  new FirebaseService({ logEvent, setUserId: () => {} }, undefined)
  const route = (name: string, kind: Route['kind'] = 'page') => ({ name, kind, render: () => null })
  navigator.replaceAll(route('/Home'))
  navigator.push(route('/Chat'))
  navigator.push(route('/Question', 'dialog'))
  // Closing the dialog uncovers /Chat, which counted as in front all along, so it adds no event.
  // The second `pop` returns to /Home and reports it again.
  navigator.pop()
  navigator.pop()
  expect(events).toEqual(['/Home', '/Chat', '/Home'].map((name) => ['screen_view', { screen_name: name }]))
})
