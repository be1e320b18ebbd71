import { ApiProvider, type ApiResponse } from '../ApiProvider'
import type { Endpoint } from '../api/endpoint'
import { isObject } from '../json/Codec'
import { locator } from '../ServiceLocator'

// biome-ignore lint/suspicious/noExplicitAny: each handler knows the request of its own endpoint
type Any = any
export type FakeEndpoint = [
  endpoint: Endpoint<Any, Any>,
  respond: (request: Any) => object | string | Promise<object | string>,
]

/** A response with another status. Without a status, the back end is unreachable. */
export class ErrorResponse {
  constructor(
    readonly status?: number,
    readonly body: object | string = {},
  ) {}
}

/**
 * Replaces the back end in a test. Each endpoint gets a function that returns the JSON response, all others return 404.
 * Returns the list of requests, which grows with each new one.
 *
 *     const requests = fakeBackend([getGroupInfo, () => ({ success: true, data })], [joinGroup, () => new ErrorResponse(409)])
 */
export function fakeBackend(...fakes: FakeEndpoint[]): [path: string, request: unknown][] {
  const requests: [string, unknown][] = []
  locator.delete(ApiProvider)
  // Skips the constructor, which reads `location`.
  const api = locator.put(ApiProvider, () => Object.create(ApiProvider.prototype) as ApiProvider)
  api.request = async (method, path, body, { query } = {}): Promise<ApiResponse> => {
    const emptyResponse = { statusText: '', headers: new Headers(), text: '' }
    for (const [endpoint, respond] of fakes) {
      const pathMatch = new RegExp(`^${endpoint.path.replace(/:(\w+)/g, '(?<$1>[^/]+)')}$`).exec(path)
      if (!pathMatch || endpoint.method !== method) continue
      const pathParams = Object.entries(pathMatch.groups ?? {}).map(([name, value]) => [
        name,
        decodeURIComponent(value),
      ])
      const request = { ...Object.fromEntries(pathParams), ...query, ...body }
      requests.push([endpoint.path, request])
      const response = await respond(request)
      if (response instanceof ErrorResponse) {
        const { status, body } = response
        if (!status) return emptyResponse
        if (typeof body === 'string') return { ...emptyResponse, status, text: body }
        return { ...emptyResponse, status, text: JSON.stringify(body), body: { ...body } }
      }
      const text = JSON.stringify(response)
      return {
        ...emptyResponse,
        status: endpoint.statusRange[0],
        text,
        ...(isObject(response) && { body: JSON.parse(text) }),
      }
    }
    requests.push([path, { ...query, ...body }])
    return { ...emptyResponse, status: 404 }
  }
  return requests
}
