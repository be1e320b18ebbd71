import { ImError, ImErrorCode } from '../../src/platform/im/ImClient'
import type { Question, Questions, ToService } from '../../src/platform/im/protocol'

type Kind = 'text' | 'text?' | 'number' | 'flag' | 'texts'

const shapes: { [Q in Question]: Record<keyof Questions[Q]['ask'], Kind> } = {
  login: { userId: 'text', token: 'text', deviceId: 'text', deviceName: 'text' },
  logout: {},
  renewToken: { token: 'text' },
  ping: {},
  send: { id: 'text', groupId: 'text', event: 'text', params: 'texts' },
  changes: { since: 'number' },
  conversations: { at: 'number', cursor: 'text', limit: 'number', isPinnedOnly: 'flag' },
  history: { groupId: 'text', before: 'text?', limit: 'number' },
  group: { groupId: 'text' },
  read: { groupId: 'text', upTo: 'number', isReceipt: 'flag' },
  pin: { groupId: 'text', isPinned: 'flag' },
  forget: { groupId: 'text', withMessages: 'flag' },
}

const isText = (value: unknown) => typeof value === 'string'
const isKind: Record<Kind, (value: unknown) => boolean> = {
  text: isText,
  'text?': (value) => value === undefined || isText(value),
  number: (value) => Number.isSafeInteger(value) && (value as number) >= 0,
  flag: (value) => typeof value === 'boolean',
  texts: (value) =>
    typeof value === 'object' &&
    value !== null &&
    !Array.isArray(value) &&
    Object.values(value).every(isText),
}

/** What comes over the wire may be anything; what leaves here has the declared shape. */
export function readQuestion(text: string): ToService {
  try {
    const { number, question, ask } = JSON.parse(text)
    const shape = Object.hasOwn(shapes, question) ? shapes[question as Question] : undefined
    if (shape && Number.isSafeInteger(number) && typeof ask === 'object' && ask !== null) {
      const fits = Object.entries(shape).every(([key, kind]) => isKind[kind as Kind](ask[key]))
      if (fits) return { number, question, ask } as ToService
    }
  } catch {
    // Refused below, like everything else that is no question.
  }
  throw new ImError(ImErrorCode.refused, 'This is no question that the messaging service knows')
}
