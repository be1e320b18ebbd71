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

/** Answers with another status; without one the back end is out of reach. */
export class ErrorResponse {
  constructor(
    readonly status?: number,
    readonly body: object | string = {},
  ) {}
}

/**
 * Stands in for the back end in a test: each call with what it is answered, as JSON. Other calls get 404. Returns what
 * was asked, in order, to which later questions are added.
 *
 *     const asked = fakeBackend([getGroupInfo, () => ({ success: true, data })], [joinGroup, () => new Refusing(409)])
 */
export function fakeBackend(...fakes: FakeEndpoint[]): [path: string, asked: unknown][] {
  const asked: [string, unknown][] = []
  locator.delete(ApiProvider)
  // Without its constructor, which asks the browser where the app is served.
  const api = locator.put(ApiProvider, () => Object.create(ApiProvider.prototype) as ApiProvider)
  api.request = async (method, path, body, { query } = {}): Promise<ApiResponse> => {
    const frame = { statusText: '', headers: new Headers(), text: '' }
    for (const [call, answer] of fakes) {
      const inPath = new RegExp(`^${call.path.replace(/:(\w+)/g, '(?<$1>[^/]+)')}$`).exec(path)
      if (!inPath || call.method !== method) continue
      const names = Object.entries(inPath.groups ?? {}).map(([name, value]) => [
        name,
        decodeURIComponent(value),
      ])
      const question = { ...Object.fromEntries(names), ...query, ...body }
      asked.push([call.path, question])
      const reply = await answer(question)
      if (reply instanceof ErrorResponse) {
        const { status, body } = reply
        if (!status) return frame
        if (typeof body === 'string') return { ...frame, status, text: body }
        return { ...frame, status, text: JSON.stringify(body), body: { ...body } }
      }
      const text = JSON.stringify(reply)
      return {
        ...frame,
        status: call.statusRange[0],
        text,
        ...(isObject(reply) && { body: JSON.parse(text) }),
      }
    }
    asked.push([path, { ...query, ...body }])
    return { ...frame, status: 404 }
  }
  return asked
}
