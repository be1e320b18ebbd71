/*
 * Checks a client's frame against a table of the fields that each question needs, and returns it
 * as a typed question if all of them fit. Otherwise only its number is left, so that the refusal
 * can still be matched to the request.
 */
import type { Question, Questions, ToService } from '../../src/platform/im/protocol'

type Kind = 'text' | 'text?' | 'number' | 'number?' | 'flag' | 'texts'

/**
 * Typed by the protocol, so leaving out a question or a field doesn't compile. A '?' marks a field
 * that may be missing; `null` still fails there.
 */
const shapes: { [Q in Question]: Record<keyof Questions[Q]['ask'], Kind> } = {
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
  forget: { groupId: 'text', withMessages: 'flag', upTo: 'number?' },
}

const isText = (value: unknown) => typeof value === 'string'
/**
 * Excludes negative numbers, fractions and anything beyond 2^53 − 1, where whole numbers lose
 * precision.
 */
const isNumber = (value: unknown) => Number.isSafeInteger(value) && (value as number) >= 0
const isKind: Record<Kind, (value: unknown) => boolean> = {
  text: isText,
  'text?': (value) => value === undefined || isText(value),
  number: isNumber,
  'number?': (value) => value === undefined || isNumber(value),
  flag: (value) => typeof value === 'boolean',
  texts: (value) =>
    typeof value === 'object' &&
    value !== null &&
    !Array.isArray(value) &&
    Object.values(value).every(isText),
}

/** What comes over the wire may be anything; what leaves here as a question has the declared shape. */
export function readQuestion(text: string): ToService | { number: number; question: undefined } {
  let frame: Partial<ToService> | null
  try {
    frame = JSON.parse(text)
  } catch {
    // Without JSON there is no number to answer to, so 0 stands in.
    return { number: 0, question: undefined }
  }
  const number = Number.isSafeInteger(frame?.number) ? frame!.number! : 0
  const ask = frame?.ask as Record<string, unknown> | null | undefined
  const shape = Object.hasOwn(shapes, String(frame?.question)) && shapes[frame!.question!]
  // Only listed fields are looked at, so extra ones in `ask` don't cause a refusal and stay in the
  // result.
  const fits = shape && ask && Object.entries(shape).every(([key, kind]) => isKind[kind as Kind](ask[key]))
  return fits ? (frame as ToService) : { number, question: undefined }
}
