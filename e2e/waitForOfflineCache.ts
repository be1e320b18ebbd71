import type { Page } from '@playwright/test'

/** Resolves once the app can start offline. The service worker caches the page last, after all code. */
export const waitForOfflineCache = (page: Page) =>
  page.evaluate(async () => {
    while (!(await caches.match('/', { ignoreSearch: true })))
      await new Promise((resolve) => setTimeout(resolve, 50))
  })
