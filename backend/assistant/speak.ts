import type { Workshop } from './makeProduct'
import { plainly, type Saying } from './Saying'
import type { Scene } from './Scene'
import { fulfil } from './scripts'
import type { Wish } from './wishes'

/** Says it, and takes up what is answered. A wish is fulfilled. */
export async function speak(scene: Scene, workshop: Workshop, saying: Saying | Wish): Promise<void> {
  if ('kind' in saying) return fulfil(scene, workshop, saying)
  const { asker } = scene.question
  const { text, question, next = [], subject, isOffered = subject !== undefined } = saying
  await scene.think()
  await scene.stream(text.replaceAll('{name}', () => asker.usernick ?? asker.username))
  if (question) await scene.stream(question)
  const expected = next.map(({ words, isOpen, answer }) => ({
    words,
    isOpen,
    play(then: Scene) {
      const { text, language } = then.question
      return speak(then, workshop, answer(plainly(text), language))
    },
  }))
  workshop.expectations.expect(scene.question, expected, subject, isOffered)
}
