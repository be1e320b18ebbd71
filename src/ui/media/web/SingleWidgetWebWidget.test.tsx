// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react'
import { beforeAll, expect, test, vi } from 'vitest'
import { ApiProvider } from '../../../core/ApiProvider'
import { locator } from '../../../core/ServiceLocator'
import { S } from '../../../l10n/S'
import { appLinks } from '../../../platform/appLinks/appLinks'
import { SingleWidgetWebWidget } from './SingleWidgetWebWidget'

// jsdom has no `ResizeObserver`, which the real function creates on first use.
vi.mock('../../screen/observeSize', () => ({ observeSize: () => () => {} }))
beforeAll(() => S.load('en'))

test('if a web page leads to the app before it has loaded, opens that link and offers a retry', () => {
  // Without a token, the widget stores nothing in `localStorage` and has nothing to remove
  // afterwards.
  locator.put(ApiProvider, () => ({}) as ApiProvider)
  const openInApp = vi.spyOn(appLinks, 'dispatchLink').mockReturnValue()
  // The origin is the app's own, but the `/g/` path makes it an app link instead of a web page.
  const href = `${location.origin}/g/code`
  // `location.href` is enough here, because the load handler returns before it adds any listeners
  // to the window.
  vi.spyOn(HTMLIFrameElement.prototype, 'contentWindow', 'get').mockReturnValue({
    location: { href },
  } as Window)
  render(<SingleWidgetWebWidget url={`${location.origin}/terms`} title="Terms" />)
  fireEvent.load(screen.getByTitle('Terms'))
  expect(openInApp).toHaveBeenCalledExactlyOnceWith(href)
  // The failed state replaces the iframe, so the page that led away doesn't stay on screen.
  expect(screen.getByText('Retry')).toBeTruthy()
})
