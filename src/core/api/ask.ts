import { ApiProvider, type ApiResponse } from '../ApiProvider'
import { inAppLogUtil } from '../inAppLogUtil'
import { parseJson, required, type Shape, validationError } from '../json/Codec'
import { locator } from '../ServiceLocator'
import { buildRequestPath } from './buildRequestPath'
import type { Endpoint, EndpointRequest } from './endpoint'

export interface EndpointResponse<Answer> extends ApiResponse {
  /** There when the status is one of those declared, and what came with it could be read. */
  data?: Answer
}

/**
 * Asks the back end. It never throws: without an `answer`, `failureText(reply)` tells the person what
 * went wrong.
 *
 *     const { answer } = await ask(getGroupInfo, { third_chat_group_id: imGroupId })
 */
export async function ask<Asked extends Shape, Answer>(
  call: Endpoint<Asked, Answer>,
  question: EndpointRequest<Asked>,
): Promise<EndpointResponse<Answer>> {
  const { method, response, timeout, statusRange, isIdempotent = false, idempotencyKey } = call
  const place = buildRequestPath(call, question)
  if (!place) return { statusText: 'Nothing to ask for', headers: new Headers(), text: '' }
  const { address, rest } = place

  const api = locator.find(ApiProvider)
  const options = { isIdempotent, idempotencyKey, ...(timeout !== undefined && { timeout }) }
  const reply = await (method === 'GET' || method === 'DELETE'
    ? api.request(method, address, undefined, { ...options, query: omitNullish(rest) })
    : api.request(method, address, rest, options))
  const { status, body, text } = reply
  if (status === undefined || status < statusRange[0] || status > statusRange[1]) return reply
  // Nothing at all is null, which a call may take for an answer; what is no JSON is undefined.
  const json = body ?? (text === '' ? null : parseJson(text))
  const read = response.read(json)
  if (read === undefined) {
    inAppLogUtil.logError(
      `${call.path}: the answer can't be read: ${validationError(required(response), json)}`,
    )
  }
  return { ...reply, data: read }
}

const omitNullish = (values: Record<string, unknown>): Record<string, string> =>
  Object.fromEntries(
    Object.entries(values).flatMap(([key, value]) =>
      value === undefined || value === null ? [] : [[key, String(value)]],
    ),
  )
