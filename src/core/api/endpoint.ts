import { type Codec, type Decoded, flag, recordOf, type Shape, text } from '../json/Codec'

/**
 * One call of the back end, declared for the app, the stand-in and the tests alike:
 *
 *     export const withdrawMessage = call('POST', '/api/group_chat/message_withdraw', { message_id: text }, Outcome)
 *
 * What is asked goes into the path where it is named there (":group_id"), otherwise into the query (GET, DELETE) or the
 * JSON body. Without an answer declared, any will do.
 */
export interface Endpoint<Asked extends Shape = Shape, Answer = unknown> {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE'
  path: string
  request: Asked
  response: Codec<Answer>
  /** In milliseconds, where the back end may take longer than elsewhere. */
  timeout?: number
  /** In bytes, where what is asked may be more than some pages of text. */
  maxRequestBytes?: number
  /** The lowest and the highest status that come with an answer; every other one is a refusal. */
  statusRange: readonly [usual: number, highest: number]
  /** See `repeatableCall`. */
  isIdempotent?: boolean
  /** What a request is known by, where the same question may be meant anew before the last one is answered. */
  idempotencyKey?: string | undefined
}

/** Whatever went well. */
export const success = [200, 299] as const
/** A refusal is an answer, too. Who is too busy (429) or broken (from 500 on) hasn't answered. */
export const successOrClientError = [200, 428] as const

interface Optional {
  isOptional: true
}
type OptionalKeys<S extends Shape> = {
  [Key in keyof S]: S[Key] extends Optional ? Key : never
}[keyof S]

/** Unlike a record from elsewhere, a question is whole: only what is `optional` may be missing. */
export type EndpointRequest<S extends Shape> = {
  [Key in Exclude<keyof S, OptionalKeys<S>>]: Decoded<S[Key]>
} & {
  [Key in OptionalKeys<S>]?: Decoded<S[Key]> | null | undefined
}

export const optional = <T>(codec: Codec<T>): Codec<T> & Optional => ({ ...codec, isOptional: true })

export const isOptional = (codec: Codec<unknown>): boolean => 'isOptional' in codec

/** What many calls are answered: whether it was done, and if not, why. */
export const Outcome = recordOf({ success: flag, message: text })

const anyResponse: Codec<unknown> = { read: (value) => value || {} }

export const endpoint = <Asked extends Shape, Answer = unknown>(
  method: Endpoint['method'],
  path: string,
  request: Asked,
  response: Codec<Answer> = anyResponse as Codec<Answer>,
  options: Partial<Pick<Endpoint, 'timeout' | 'maxRequestBytes' | 'statusRange'>> = {},
): Endpoint<Asked, Answer> => ({
  method,
  path,
  request,
  response,
  statusRange: [200, 200],
  ...options,
})

/**
 * The same for what says how something shall be. Who got no answer asks again, and it is done again, which changes
 * nothing or sets right what was changed meanwhile. All else is done once, however often it is asked until an answer
 * comes: see `RequestNames`.
 */
export const idempotentEndpoint: typeof endpoint = (...declared) => ({
  ...endpoint(...declared),
  isIdempotent: true,
})

/** The names in the path of what is asked, as in "/api/ppt/ppt_list/:conversation_id". */
export const pathParams = (path: string): string[] => [...path.matchAll(/\/:(\w+)/g)].map(([, name]) => name!)
