import { ApiProvider, type ApiReply } from '../ApiProvider'
import type { Shape } from '../json/Codec'
import { locator } from '../ServiceLocator'
import { type Call, namesInPath, type Question } from './call'

export interface Answered<Answer> extends ApiReply {
  /** There when the back end did what was asked, and its answer could be read. */
  answer?: Answer
}

/**
 * Asks the back end. It never throws: without an `answer`, `failureText(reply)` tells the person what
 * went wrong.
 *
 *     const { answer } = await ask(getGroupInfo, { third_chat_group_id: imGroupId })
 */
export async function ask<Asked extends Shape, Answer>(
  { method, path, asked, answer, timeout, status = 200 }: Call<Asked, Answer>,
  question: Question<Asked>,
): Promise<Answered<Answer>> {
  const rest = written(question, asked)
  let isAddress = true
  let address = path
  for (const name of namesInPath(path)) {
    const value = String(rest[name] ?? '')
    delete rest[name]
    // These would lead to another address, however they are encoded.
    if (['', '.', '..'].includes(value)) isAddress = false
    address = address.replace(`:${name}`, () => encodeURIComponent(value))
  }
  if (!isAddress) return { statusText: 'Nothing to ask for', headers: new Headers(), text: '' }

  const api = locator.find(ApiProvider)
  const options = timeout === undefined ? {} : { timeout }
  const reply = await (method === 'GET' || method === 'DELETE'
    ? api.request(method, address, undefined, { ...options, query: withoutMissing(rest) })
    : api.request(method, address, rest, options))
  if (reply.status !== status) return reply
  return { ...reply, answer: answer.read(reply.body ?? listIn(reply.text)) }
}

/** Under the names and in the form that they have in JSON. */
const written = (question: Record<string, unknown>, asked: Shape): Record<string, unknown> =>
  Object.fromEntries(
    Object.entries(asked).flatMap(([name, { key = name, write }]) => {
      const value = question[name]
      if (value === undefined) return []
      return [[key, write && value !== null ? write(value) : value]]
    }),
  )

const withoutMissing = (values: Record<string, unknown>): Record<string, string> =>
  Object.fromEntries(
    Object.entries(values).flatMap(([key, value]) =>
      value === undefined || value === null ? [] : [[key, String(value)]],
    ),
  )

function listIn(json: string): unknown {
  try {
    return JSON.parse(json)
  } catch {
    return undefined
  }
}
