import type { Page, Request } from '@playwright/test'

/** Counts script and style as they come over the network, compressed. Resolves to the bytes since the call. */
export function measureCodeSize(page: Page): () => Promise<number> {
  const requests: Request[] = []
  page.on('request', (request) => {
    if (['script', 'stylesheet'].includes(request.resourceType())) requests.push(request)
  })
  return async () => {
    const sizes = await Promise.all(requests.map((request) => request.sizes()))
    return sizes.reduce((sum, { responseBodySize }) => sum + responseBodySize, 0)
  }
}
