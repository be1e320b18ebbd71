import type { Shape } from '../json/Codec'
import { type Endpoint, type EndpointRequest, pathParams } from './endpoint'

/**
 * Where a question goes, and what of it isn't in the address. Undefined where the question would lead to another
 * address than the declared one.
 */
export function buildRequestPath<Asked extends Shape>(
  { path, request }: Endpoint<Asked>,
  question: EndpointRequest<Asked>,
): { address: string; rest: Record<string, unknown> } | undefined {
  const rest = serializeRequest(question, request)
  let address = path
  for (const name of pathParams(path)) {
    const value = String(rest[name] ?? '')
    delete rest[name]
    // These climb to another address, however they are encoded.
    if (['', '.', '..'].includes(value)) return undefined
    address = address.replace(`:${name}`, () => encodeURIComponent(value))
  }
  return { address, rest }
}

/** Under the names and in the form that they have in JSON. */
const serializeRequest = (question: Record<string, unknown>, asked: Shape): Record<string, unknown> =>
  Object.fromEntries(
    Object.entries(asked).flatMap(([name, { key = name, write }]) => {
      const value = question[name]
      if (value === undefined) return []
      return [[key, write && value !== null ? write(value) : value]]
    }),
  )
