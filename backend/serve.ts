import type { FastifyReply, FastifyRequest } from 'fastify'
import { type Call, isOptional, namesInPath, type Question } from '../src/core/api/call'
import { faultIn, object, type Shape, valueIn } from '../src/core/json/Codec'
import { withinMeasure } from '../src/core/json/withinMeasure'
import type { Account } from './accounts/Accounts'
import type { Backend } from './Backend'
import { Refusal } from './Refusal'

interface Asker {
  request: FastifyRequest
  reply: FastifyReply
}

/**
 * Answers a declared call for whoever is signed in. What is asked has been checked when the answer is worked out, and
 * an answer of another form than declared is a fault of ours.
 */
export function serve<Asked extends Shape, Answer>(
  backend: Backend,
  call: Call<Asked, Answer>,
  answer: (question: Question<Asked>, person: Account, asker: Asker) => unknown,
): void {
  addRoute(backend, call, (readQuestion, asker) => {
    const person = backend.userOf(asker.request)
    return answer(readQuestion(), person, asker)
  })
}

/** The same for a call that needs no sign-in. */
export function serveAnybody<Asked extends Shape, Answer>(
  backend: Backend,
  call: Call<Asked, Answer>,
  answer: (question: Question<Asked>, asker: Asker) => unknown,
): void {
  addRoute(backend, call, (readQuestion, asker) => answer(readQuestion(), asker))
}

function addRoute<Asked extends Shape, Answer>(
  { app, repeats, store }: Backend,
  { method, path, asked, answer: declared, longestQuestion, statuses }: Call<Asked, Answer>,
  answer: (readQuestion: () => Question<Asked>, asker: Asker) => unknown,
): void {
  const inPath = namesInPath(path)
  const isInQuery = method === 'GET' || method === 'DELETE'
  // A query and a path hold nothing but text.
  const isText = (key: string) => isInQuery || inPath.includes(key)
  app.route({
    method,
    url: path,
    ...(longestQuestion && { bodyLimit: longestQuestion }),
    async handler(request, reply) {
      if (store.isStuck) throw new Refusal(503, 'Nothing can be saved right now.')
      const { query, body, params } = request as { query: object; body: unknown; params: object }
      // Any page elsewhere can lead to an address with a query: what is done comes from a body alone.
      const values = { ...(isInQuery ? query : object.read(body)), ...params }
      const answered = await repeats.answerOnce(request, () =>
        // A process that ends meanwhile leaves no halves.
        store.together(() => answer(() => questionIn(values, asked, isText), { request, reply })),
      )
      if (reply.sent || reply.statusCode !== 200) return answered
      const fault = faultIn(declared, answered)
      if (fault) throw new Error(`The answer differs from what is declared: ${fault}`)
      reply.status(statuses[0])
      return answered ?? {}
    },
  })
}

function questionIn<Asked extends Shape>(
  values: Record<string, unknown>,
  asked: Asked,
  isText: (key: string) => boolean,
): Question<Asked> {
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
      isText(key) && faultIn(codec, value) ? withinMeasure(valueIn(String(value)) ?? value) : value
    const fault = faultIn(codec, meant, key)
    if (fault) throw new Refusal(400, `${fault}.`)
    if (meant !== undefined) question[name] = codec.read(meant)
  }
  return question as Question<Asked>
}
