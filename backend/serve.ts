import type { FastifyReply, FastifyRequest } from 'fastify'
import { type Endpoint, type EndpointRequest, isOptional, pathParamNames } from '../src/core/api/endpoint'
import { object, parseJson, type Shape, validationError } from '../src/core/json/Codec'
import { sanitizeJson } from '../src/core/json/sanitizeJson'
import type { Account } from './accounts/Accounts'
import type { Backend } from './Backend'
import { HttpError } from './HttpError'

interface HttpContext {
  request: FastifyRequest
  reply: FastifyReply
}

/**
 * Registers the handler of an endpoint that requires sign-in. Validates the request before calling the handler, and
 * responds with a server error if the response doesn't match the endpoint's declaration.
 */
export function serve<RequestShape extends Shape, ResponseBody>(
  backend: Backend,
  endpoint: Endpoint<RequestShape, ResponseBody>,
  handle: (fields: EndpointRequest<RequestShape>, user: Account, http: HttpContext) => unknown,
): void {
  addRoute(backend, endpoint, (readFields, http) => {
    const user = backend.requireUser(http.request)
    return handle(readFields(), user, http)
  })
}

/** Registers the handler of an endpoint that works without sign-in. */
export function servePublic<RequestShape extends Shape, ResponseBody>(
  backend: Backend,
  endpoint: Endpoint<RequestShape, ResponseBody>,
  handle: (fields: EndpointRequest<RequestShape>, http: HttpContext) => unknown,
): void {
  addRoute(backend, endpoint, (readFields, http) => handle(readFields(), http))
}

/** `handle` reads the fields itself, so that it can check the sign-in before the request is validated. */
function addRoute<RequestShape extends Shape, ResponseBody>(
  { app, idempotencyCache, store }: Backend,
  {
    method,
    path,
    request: requestShape,
    response: responseCodec,
    maxRequestBytes,
    statusRange,
  }: Endpoint<RequestShape, ResponseBody>,
  handle: (readFields: () => EndpointRequest<RequestShape>, http: HttpContext) => unknown,
): void {
  const namesInPath = pathParamNames(path)
  const isInQuery = method === 'GET' || method === 'DELETE'
  // Values in a query or a path are always strings.
  const isText = (key: string) => isInQuery || namesInPath.includes(key)
  app.route({
    method,
    url: path,
    ...(maxRequestBytes && { bodyLimit: maxRequestBytes }),
    async handler(request, reply) {
      if (store.isWriteFailing) throw new HttpError(503, 'Nothing can be saved right now.')
      const { query, body, params } = request as { query: object; body: unknown; params: object }
      // Ignore the query of POST and PUT requests. Any website can link to a URL with a query (CSRF).
      const values = { ...(isInQuery ? query : object.read(body)), ...params }
      const response = await idempotencyCache.respondOnce(request, () =>
        // A crash during the request must not leave only some of its changes on disk.
        store.transaction(() => handle(() => parseRequest(values, requestShape, isText), { request, reply })),
      )
      const isCustomReply = reply.sent || reply.statusCode !== 200
      if (isCustomReply) return response
      const error = validationError(responseCodec, response)
      if (error) throw new Error(`The response doesn't match the endpoint's declaration: ${error}`)
      reply.status(statusRange[0])
      return response ?? {}
    },
  })
}

function parseRequest<RequestShape extends Shape>(
  values: Record<string, unknown>,
  requestShape: RequestShape,
  isText: (key: string) => boolean,
): EndpointRequest<RequestShape> {
  const fields = Object.entries(requestShape).map(([name, codec]) => {
    const key = codec.key ?? name
    return { name, key, codec, value: values[key] ?? undefined }
  })
  const missing = fields.find(({ codec, value }) => value === undefined && !isOptional(codec))
  if (missing) throw new HttpError(400, `"${missing.key}" is missing.`)

  const request: Record<string, unknown> = {}
  for (const { name, key, codec, value } of fields) {
    // In a path or query, numbers, flags and lists are JSON text. "null" stays a string, so that it's refused where a
    // number is expected.
    const isJsonText = isText(key) && !!validationError(codec, value)
    const parsed = isJsonText ? sanitizeJson(parseJson(String(value)) ?? value) : value
    const error = validationError(codec, parsed, key)
    if (error) throw new HttpError(400, `${error}.`)
    if (parsed !== undefined) request[name] = codec.read(parsed)
  }
  return request as EndpointRequest<RequestShape>
}
