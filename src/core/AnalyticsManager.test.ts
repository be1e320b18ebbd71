// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { AnalyticsManager } from './AnalyticsManager'
import { FirebaseService } from './analytics/FirebaseService'
import { SingularService } from './analytics/SingularService'
import { navigator, type Route } from './navigator/Navigator'

test('each service hears of an event in its own way, and a broken one stops nobody', () => {
  const heard: unknown[][] = []
  const analytics = new AnalyticsManager()
  analytics.register('singular', () => {
    const hear = (...call: unknown[]) => {
      heard.push(['singular', ...call])
      throw new Error('broken')
    }
    return new SingularService({ trackEvent: hear, setCustomUserId: hear })
  })
  analytics.register('firebase', () => {
    const hear = (...call: unknown[]) => void heard.push(['firebase', ...call])
    return new FirebaseService({ logEvent: hear, setUserId: hear }, undefined)
  })

  const params = { type: 'work', list: [1], none: null }
  analytics.event(AnalyticEvent.workShare, params)
  analytics.event(AnalyticEvent.googleAccountLogin, { type: 'x' })
  analytics.event(AnalyticEvent.gameInvite, { none: null })
  analytics.eventTo(['singular'], AnalyticEvent.loginEmailBack)
  analytics.setUserId('')

  expect(heard).toEqual([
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

test('each page that comes to the front is a view, what lies over it is none', () => {
  const seen: unknown[] = []
  const logEvent = (name: string, params?: object) => void seen.push([name, params])
  new FirebaseService({ logEvent, setUserId: () => {} }, undefined)
  const route = (name: string, kind: Route['kind'] = 'page') => ({ name, kind, render: () => null })
  navigator.replaceAll(route('/Home'))
  navigator.push(route('/Chat'))
  navigator.push(route('/Question', 'dialog'))
  navigator.pop()
  navigator.pop()
  expect(seen).toEqual(['/Home', '/Chat', '/Home'].map((name) => ['screen_view', { screen_name: name }]))
})
