import type { FastifyReply, FastifyRequest } from 'fastify'
import { type Endpoint, type EndpointRequest, isOptional, pathParams } from '../src/core/api/endpoint'
import { object, parseJson, type Shape, validationError } from '../src/core/json/Codec'
import { limitJsonSize } from '../src/core/json/limitJsonSize'
import type { Account } from './accounts/Accounts'
import type { Backend } from './Backend'
import { Refusal } from './Refusal'

interface HttpExchange {
  request: FastifyRequest
  reply: FastifyReply
}

/**
 * Answers a declared call for whoever is signed in. What is asked has been checked when the answer is worked out, and
 * an answer of another form than declared is a fault of ours.
 */
export function serve<Asked extends Shape, Answer>(
  backend: Backend,
  call: Endpoint<Asked, Answer>,
  answer: (question: EndpointRequest<Asked>, person: Account, asker: HttpExchange) => unknown,
): void {
  addRoute(backend, call, (readQuestion, asker) => {
    const person = backend.requireUser(asker.request)
    return answer(readQuestion(), person, asker)
  })
}

/** The same for a call that needs no sign-in. */
export function servePublic<Asked extends Shape, Answer>(
  backend: Backend,
  call: Endpoint<Asked, Answer>,
  answer: (question: EndpointRequest<Asked>, asker: HttpExchange) => unknown,
): void {
  addRoute(backend, call, (readQuestion, asker) => answer(readQuestion(), asker))
}

function addRoute<Asked extends Shape, Answer>(
  { app, idempotencyCache, store }: Backend,
  { method, path, request: asked, response: declared, maxRequestBytes, statusRange }: Endpoint<Asked, Answer>,
  answer: (readQuestion: () => EndpointRequest<Asked>, asker: HttpExchange) => unknown,
): void {
  const inPath = pathParams(path)
  const isInQuery = method === 'GET' || method === 'DELETE'
  // A query and a path hold nothing but text.
  const isText = (key: string) => isInQuery || inPath.includes(key)
  app.route({
    method,
    url: path,
    ...(maxRequestBytes && { bodyLimit: maxRequestBytes }),
    async handler(request, reply) {
      if (store.isWriteFailing) throw new Refusal(503, 'Nothing can be saved right now.')
      const { query, body, params } = request as { query: object; body: unknown; params: object }
      // Any page elsewhere can lead to an address with a query: what is done comes from a body alone.
      const values = { ...(isInQuery ? query : object.read(body)), ...params }
      const answered = await idempotencyCache.respondOnce(request, () =>
        // A process that ends meanwhile leaves no halves.
        store.transaction(() => answer(() => parseRequest(values, asked, isText), { request, reply })),
      )
      if (reply.sent || reply.statusCode !== 200) return answered
      const fault = validationError(declared, answered)
      if (fault) throw new Error(`The answer differs from what is declared: ${fault}`)
      reply.status(statusRange[0])
      return answered ?? {}
    },
  })
}

function parseRequest<Asked extends Shape>(
  values: Record<string, unknown>,
  asked: Asked,
  isText: (key: string) => boolean,
): EndpointRequest<Asked> {
  const fields = Object.entries(asked).map(([name, codec]) => {
    const key = codec.key ?? name
    return { name, key, codec, value: values[key] ?? undefined }
  })
  const missing = fields.find(({ codec, value }) => value === undefined && !isOptional(codec))
  if (missing) throw new Refusal(400, `"${missing.key}" is missing.`)

  const question: Record<string, unknown> = {}
  for (const { name, key, codec, value } of fields) {
    // A query says "null" for what it lacks: that is no number either.
    const meant =
      isText(key) && validationError(codec, value) ? limitJsonSize(parseJson(String(value)) ?? value) : value
    const fault = validationError(codec, meant, key)
    if (fault) throw new Refusal(400, `${fault}.`)
    if (meant !== undefined) question[name] = codec.read(meant)
  }
  return question as EndpointRequest<Asked>
}
