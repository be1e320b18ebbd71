import type { Page, Request } from '@playwright/test'

/** Returns a function for the compressed size, in bytes, of all scripts and stylesheets loaded from now on. */
export function trackCodeSize(page: Page): () => Promise<number> {
  const requests: Request[] = []
  page.on('request', (request) => {
    if (['script', 'stylesheet'].includes(request.resourceType())) requests.push(request)
  })
  return async () => {
    const sizes = await Promise.all(requests.map((request) => request.sizes()))
    return sizes.reduce((sum, { responseBodySize }) => sum + responseBodySize, 0)
  }
}
