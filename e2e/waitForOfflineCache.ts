import type { Page } from '@playwright/test'

/** Resolves once the app opens without a network: its service worker keeps the page last, after all code. */
export const waitForOfflineCache = (page: Page) =>
  page.evaluate(async () => {
    while (!(await caches.match('/', { ignoreSearch: true }))) await new Promise((go) => setTimeout(go, 50))
  })
