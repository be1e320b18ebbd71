import type { Shape } from '../json/Codec'
import { type Endpoint, type EndpointRequest, pathParamNames } from './endpoint'

/**
 * Fills in the path parameters and returns the remaining fields separately. Undefined if a parameter would change the
 * path.
 */
export function buildPathAndFields<RequestShape extends Shape>(
  { path, request: shape }: Endpoint<RequestShape>,
  request: EndpointRequest<RequestShape>,
): { url: string; otherFields: Record<string, unknown> } | undefined {
  const otherFields = serializeRequest(request, shape)
  let url = path
  for (const name of pathParamNames(path)) {
    const value = String(otherFields[name] ?? '')
    delete otherFields[name]
    // An empty text or dots would lead to a different endpoint, even when they're encoded.
    if (['', '.', '..'].includes(value)) return undefined
    url = url.replace(`:${name}`, () => encodeURIComponent(value))
  }
  return { url, otherFields }
}

/** Converts the fields to their JSON names and values. */
const serializeRequest = (request: Record<string, unknown>, shape: Shape): Record<string, unknown> =>
  Object.fromEntries(
    Object.entries(shape).flatMap(([name, { key = name, write }]) => {
      const value = request[name]
      if (value === undefined) return []
      return [[key, write && value !== null ? write(value) : value]]
    }),
  )
