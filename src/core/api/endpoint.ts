import { type Codec, type Decoded, flag, recordOf, type Shape, text } from '../json/Codec'

/**
 * An endpoint of the back end, declared once for the app, the demo back end and the tests:
 *
 *     export const recallMessage = endpoint('POST', '/api/group_chat/message_withdraw', { message_id: text }, Outcome)
 *
 * A request field goes into the path if it's named there (":group_id"), otherwise into the query (GET, DELETE) or the
 * JSON body. Without a declared response, any response is valid.
 */
export interface Endpoint<RequestShape extends Shape = Shape, Data = unknown> {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE'
  path: string
  request: RequestShape
  response: Codec<Data>
  /** In ms. Only set for slow endpoints. */
  timeout?: number
  /** Only set if requests can be larger than the back end's default limit. */
  maxRequestBytes?: number
  /** Lowest and highest status of a successful response. The demo back end sends the lowest. */
  statusRange: readonly [lowest: number, highest: number]
  /** See `repeatableEndpoint`. */
  isRepeatable?: boolean
  /** Only needed if the user may repeat a request on purpose before the last one has been answered. */
  idempotencyKey?: string | undefined
}

export const successRange = [200, 299] as const
/** Client errors count as successful, except for 429 (too many requests). */
export const successOrClientErrorRange = [200, 428] as const

interface Optional {
  isOptional: true
}
type OptionalKeys<S extends Shape> = {
  [Key in keyof S]: S[Key] extends Optional ? Key : never
}[keyof S]

/** Unlike records from elsewhere, a request must be complete: only `optional` fields can be missing. */
export type EndpointRequest<S extends Shape> = {
  [Key in Exclude<keyof S, OptionalKeys<S>>]: Decoded<S[Key]>
} & {
  [Key in OptionalKeys<S>]?: Decoded<S[Key]> | null | undefined
}

export const optional = <T>(codec: Codec<T>): Codec<T> & Optional => ({ ...codec, isOptional: true })

export const isOptional = (codec: Codec<unknown>): boolean => 'isOptional' in codec

/** A common response: whether it worked, and if not, why. */
export const Outcome = recordOf({ success: flag, message: text })

const anyResponse: Codec<unknown> = { read: (value) => value || {} }

export const endpoint = <RequestShape extends Shape, Data = unknown>(
  method: Endpoint['method'],
  path: string,
  request: RequestShape,
  response: Codec<Data> = anyResponse as Codec<Data>,
  options: Partial<Pick<Endpoint, 'timeout' | 'maxRequestBytes' | 'statusRange'>> = {},
): Endpoint<RequestShape, Data> => ({
  method,
  path,
  request,
  response,
  statusRange: [200, 200],
  ...options,
})

/**
 * For endpoints that set a state, so that running them twice does no harm. Requests to all other endpoints get an
 * idempotency key, so that retries run only once: see `IdempotencyKeys`.
 */
export const repeatableEndpoint: typeof endpoint = (...args) => ({
  ...endpoint(...args),
  isRepeatable: true,
})

/** Names of the path parameters: ["conversation_id"] for "/api/ppt/ppt_list/:conversation_id". */
export const pathParamNames = (path: string): string[] =>
  [...path.matchAll(/\/:(\w+)/g)].map(([, name]) => name!)
