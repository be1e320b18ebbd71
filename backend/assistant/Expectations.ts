import type { Scene } from './Scene'

interface Expectation {
  /** The answers that are meant. */
  words: RegExp
  play(scene: Scene): Promise<void> | void
}

export const yes =
  /^(?:yes|yeah|yep|yup|sure|ok(?:ay)?|please|do it|do that|go ahead|go for it|of course|sounds good|great|sí|si|claro|vale|dale|oui|d’accord|d'accord|volontiers|ja|gern|klar|sim|pode|ya|iya|boleh|oo|sige|có|được|vâng|はい|お願い|いいね|うん|네|예|좋아|그래|응|好|可以|行|要|是|ได้|ใช่|เอา|ตกลง)(?![\p{L}])/iu

/** What the assistant has asked a group, so that "yes" means something. The next question that isn't one forgets it. */
export class Expectations {
  private readonly groups = new Map<string, Expectation>()

  expect(groupId: string, expectation: Expectation): void {
    this.groups.set(groupId, expectation)
  }

  take(groupId: string, text: string): Expectation | undefined {
    const expectation = this.groups.get(groupId)
    this.groups.delete(groupId)
    return expectation?.words.test(text) ? expectation : undefined
  }
}
