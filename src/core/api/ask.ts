import { ApiProvider, type ApiResponse } from '../ApiProvider'
import { inAppLogUtil } from '../inAppLogUtil'
import { parseJson, required, type Shape, validationError } from '../json/Codec'
import { locator } from '../ServiceLocator'
import { buildPathAndFields } from './buildPathAndFields'
import type { Endpoint, EndpointRequest } from './endpoint'

export interface EndpointResponse<Data> extends ApiResponse {
  /** Set if the status is in the endpoint's `statusRange` and the body is valid. */
  data?: Data
}

/**
 * Sends a request to an endpoint. Never throws: if there is no `data`, `errorMessageFor(response)` explains why.
 *
 *     const { data } = await ask(getGroupInfo, { third_chat_group_id: imGroupId })
 */
export async function ask<RequestShape extends Shape, Data>(
  endpoint: Endpoint<RequestShape, Data>,
  request: EndpointRequest<RequestShape>,
): Promise<EndpointResponse<Data>> {
  const { method, response: codec, timeout, statusRange, isRepeatable = false, idempotencyKey } = endpoint
  const target = buildPathAndFields(endpoint, request)
  if (!target) return { statusText: 'Invalid path parameter', headers: new Headers(), text: '' }
  const { url, otherFields } = target

  const api = locator.find(ApiProvider)
  const options = { isRepeatable, idempotencyKey, ...(timeout !== undefined && { timeout }) }
  const hasQuery = method === 'GET' || method === 'DELETE'
  const response = await (hasQuery
    ? api.request(method, url, undefined, { ...options, query: omitNullish(otherFields) })
    : api.request(method, url, otherFields, options))
  const { status, body, text } = response
  const [lowestStatus, highestStatus] = statusRange
  const isSuccess = status !== undefined && status >= lowestStatus && status <= highestStatus
  if (!isSuccess) return response
  // An empty body counts as null, which some endpoints accept. Invalid JSON is undefined.
  const json = body ?? (text === '' ? null : parseJson(text))
  const data = codec.read(json)
  if (data === undefined) {
    inAppLogUtil.logError(`${endpoint.path}: invalid response: ${validationError(required(codec), json)}`)
  }
  return { ...response, data }
}

const omitNullish = (values: Record<string, unknown>): Record<string, string> =>
  Object.fromEntries(
    Object.entries(values).flatMap(([key, value]) =>
      value === undefined || value === null ? [] : [[key, String(value)]],
    ),
  )
