/*
 * Passes the app's events to the analytics kit in a form that it accepts. Events listed in the
 * table go out under a standard name with just a method, others under their own name with
 * flattened parameters. Page changes are logged without any call, by watching the navigator's
 * stack.
 */
import { reaction } from 'mobx'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import type { AnalyticsKit } from '../../platform/analytics/AnalyticsKit'
import type { AnalyticParams, IAnalyticsService } from '../../platform/analytics/IAnalyticsService'
import { navigator } from '../navigator/Navigator'

/** The service has standard events for these. They're sent without the caller's parameters. */
const standardEvents: Partial<Record<AnalyticEvent, [name: 'login' | 'sign_up', method: string]>> = {
  [AnalyticEvent.googleAccountRegistration]: ['sign_up', 'google'],
  [AnalyticEvent.googleAccountLogin]: ['login', 'google'],
  [AnalyticEvent.phoneRegistration]: ['sign_up', 'phone'],
  [AnalyticEvent.phoneLogin]: ['login', 'phone'],
  [AnalyticEvent.mailAccountRegistration]: ['sign_up', 'email'],
  [AnalyticEvent.mailAccountLogin]: ['login', 'email'],
}

export class FirebaseService implements IAnalyticsService {
  constructor(
    private readonly kit: AnalyticsKit,
    userId: string | undefined,
  ) {
    if (userId) kit.setUserId(userId)
    // Entries above the page that aren't pages are skipped, so opening or closing one logs
    // nothing. MobX runs the effect only when the found page changes, so a page already open at
    // construction isn't logged.
    reaction(
      () => navigator.stack.findLast(({ kind }) => kind === 'page'),
      (page) => page && kit.logEvent('screen_view', { screen_name: page.name }),
    )
  }

  trackEvent(event: AnalyticEvent, params?: AnalyticParams): void {
    const standardEvent = standardEvents[event]
    if (standardEvent) this.kit.logEvent(standardEvent[0], { method: standardEvent[1] })
    else this.kit.logEvent(event, toPlainParams(params))
  }

  setUserId(userId: string): void {
    // An empty id is ignored and leaves the previous one in place.
    if (userId) this.kit.setUserId(userId)
  }
}

/** Keeps strings, numbers and booleans, drops nullish values and stringifies the rest. Undefined if nothing is left. */
function toPlainParams(params: AnalyticParams = {}): Record<string, string | number | boolean> | undefined {
  // For example, { a: null, b: 2, c: [1, 2] } becomes { b: 2, c: "[1,2]" }.
  const entries = Object.entries(params)
    .filter(([, value]) => value !== null && value !== undefined)
    .map(([key, value]) => [key, /string|number|boolean/.test(typeof value) ? value : stringifyValue(value)])
  return entries.length ? Object.fromEntries(entries) : undefined
}

/**
 * `JSON.stringify` throws on a bigint and gives undefined for a function, so anything but objects
 * goes through `String`.
 */
const stringifyValue = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value))
