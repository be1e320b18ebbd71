/*
 * Turns the text of a frame into a typed request, or into a bare number that an error can still be
 * addressed to. A table names the type of each field of each request, and one check per type
 * decides whether a value fits. It never throws on bad input.
 */
import type { ServiceRequestName, ServiceRequests, ToService } from '../../src/platform/im/protocol'

type FieldType = 'text' | 'text?' | 'number' | 'flag' | 'texts'

/**
 * The mapped type forces an entry for each request and each of its fields, so a new one can't go
 * unchecked.
 */
const requestFields: { [Q in ServiceRequestName]: Record<keyof ServiceRequests[Q]['ask'], FieldType> } = {
  login: { userId: 'text', token: 'text', deviceId: 'text', deviceName: 'text', since: 'number' },
  logout: {},
  renewToken: { token: 'text' },
  ping: {},
  send: { id: 'text', groupId: 'text', event: 'text', params: 'texts' },
  changes: { since: 'number' },
  conversations: { at: 'number', cursor: 'text', limit: 'number', isPinnedOnly: 'flag' },
  history: { groupId: 'text', before: 'text?', limit: 'number' },
  group: { groupId: 'text' },
  mark: { groupId: 'text', isPinned: 'flag', readUpTo: 'number' },
  read: { groupId: 'text', upTo: 'number' },
  forget: { groupId: 'text', withMessages: 'flag', upTo: 'number' },
}

/** For ids and names. Message content is only limited by the size of the frame. */
const maxIdLength = 1000

const isText = (value: unknown) => typeof value === 'string'
const isShortText = (value: unknown) => isText(value) && (value as string).length <= maxIdLength
/**
 * Whole numbers from 0 to 2^53 − 1, so −1, 1.5 and '5' all fail.
 */
const isNumber = (value: unknown) => Number.isSafeInteger(value) && (value as number) >= 0
const fieldChecks: Record<FieldType, (value: unknown) => boolean> = {
  text: isShortText,
  'text?': (value) => value === undefined || isShortText(value),
  number: isNumber,
  flag: (value) => typeof value === 'boolean',
  // An empty object passes, and values may be of any length.
  texts: (value) =>
    typeof value === 'object' &&
    value !== null &&
    !Array.isArray(value) &&
    Object.values(value).every(isText),
}

/** Validates a frame from a client. `question` is undefined unless all fields match a known request. */
export function parseImRequest(text: string): ToService | { number: number; question: undefined } {
  let frame: Partial<ToService> | null
  try {
    frame = JSON.parse(text)
  } catch {
    return { number: 0, question: undefined }
  }
  const { question, ask } = (frame ?? {}) as { question?: unknown; ask?: Record<string, unknown> | null }
  const number = Number.isSafeInteger(frame?.number) ? frame!.number! : 0
  // `hasOwn` keeps out inherited names such as 'constructor', which a plain lookup would find.
  const fields =
    typeof question === 'string' &&
    Object.hasOwn(requestFields, question) &&
    requestFields[question as ServiceRequestName]
  // `logout` and `ping` have no fields, so `every` is true for them, but `ask` must still be
  // present.
  const isValid =
    fields && ask && Object.entries(fields).every(([key, type]) => fieldChecks[type as FieldType](ask[key]))
  return isValid ? ({ number, question, ask } as ToService) : { number, question: undefined }
}
