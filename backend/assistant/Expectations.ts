import { type Next, nextFor } from './Saying'
import type { Scene } from './Scene'

interface Expectation extends Pick<Next, 'words' | 'isOpen'> {
  play(scene: Scene): Promise<void> | void
}

/** Some languages leave no space after it. */
export const yes =
  /^(?:(?:yes|yeah|yep|yup|sure|ok(?:ay)?|please|do it|do that|go ahead|go for it|of course|sounds good|great|why not|absolutely|definitely|sí|si|claro|vale|dale|hazlo|búscalo|por favor|oui|d[’']accord|volontiers|vas-y|bien sûr|avec plaisir|ja|jo|gerne?|klar|bitte|mach (?:das|mal)|sim|pode|quero|claro|ya|iya|boleh|mau|tolong|oo|opo|sige|có|được|vâng|ừ)(?!\p{L})|👍|👌|はい|うん|お願い|いいね|ぜひ|네|예|응|그래|좋아|부탁|好|可以|行|要|是|嗯|ได้|ใช่|เอา|ตกลง|ดี)/iu

const longestAnswer = 60

/**
 * What the assistant has asked a group, so that "yes" means something, and what they speak of. The next message that is
 * no answer forgets the question.
 */
export class Expectations {
  private readonly groups = new Map<string, { expected: Expectation[]; subject: string }>()
  /** Those in which nobody has said anything since. */
  private readonly silent = new Set<string>()

  /** `subject` is what was spoken of: "make slides of it". */
  expect(groupId: string, expected: Expectation[], subject = ''): void {
    this.groups.set(groupId, { expected, subject })
    if (expected.length > 0) this.silent.add(groupId)
    else this.silent.delete(groupId)
  }

  /** Right after a question people just answer, without a mention. Called with each such message. */
  isAnswer(groupId: string, text: string): boolean {
    const isNext = this.silent.delete(groupId)
    if (!isNext || text.length > longestAnswer || /[?？]/.test(text)) return false
    return nextFor(text, this.groups.get(groupId)?.expected) !== undefined
  }

  take(groupId: string, text: string) {
    const { expected = [], subject = '' } = this.groups.get(groupId) ?? {}
    this.expect(groupId, [], subject)
    return { expectation: nextFor(text, expected), subject, isAsked: expected.length > 0 }
  }
}
