import { ApiProvider, type ApiReply } from '../ApiProvider'
import { inAppLogUtil } from '../inAppLogUtil'
import { faultIn, required, type Shape, valueIn } from '../json/Codec'
import { locator } from '../ServiceLocator'
import { addressFor } from './addressFor'
import type { Call, Question } from './call'

export interface Answered<Answer> extends ApiReply {
  /** There when the status is one of those declared, and what came with it could be read. */
  answer?: Answer
}

/**
 * Asks the back end. It never throws: without an `answer`, `failureText(reply)` tells the person what
 * went wrong.
 *
 *     const { answer } = await ask(getGroupInfo, { third_chat_group_id: imGroupId })
 */
export async function ask<Asked extends Shape, Answer>(
  call: Call<Asked, Answer>,
  question: Question<Asked>,
): Promise<Answered<Answer>> {
  const { method, answer, timeout, statuses, isRepeatable = false, requestName } = call
  const place = addressFor(call, question)
  if (!place) return { statusText: 'Nothing to ask for', headers: new Headers(), text: '' }
  const { address, rest } = place

  const api = locator.find(ApiProvider)
  const options = { isRepeatable, requestName, ...(timeout !== undefined && { timeout }) }
  const reply = await (method === 'GET' || method === 'DELETE'
    ? api.request(method, address, undefined, { ...options, query: withoutMissing(rest) })
    : api.request(method, address, rest, options))
  const { status, body, text } = reply
  if (status === undefined || status < statuses[0] || status > statuses[1]) return reply
  // Nothing at all is null, which a call may take for an answer; what is no JSON is undefined.
  const json = body ?? (text === '' ? null : valueIn(text))
  const read = answer.read(json)
  if (read === undefined) {
    inAppLogUtil.logError(`${call.path}: the answer can't be read: ${faultIn(required(answer), json)}`)
  }
  return { ...reply, answer: read }
}

const withoutMissing = (values: Record<string, unknown>): Record<string, string> =>
  Object.fromEntries(
    Object.entries(values).flatMap(([key, value]) =>
      value === undefined || value === null ? [] : [[key, String(value)]],
    ),
  )
