import type { ProgressEvent } from './ProgressStreams'

/** In milliseconds: a person reads along. */
const eventDelays = { event: 400, words: 90, fold: 1100 }
const wordsPerEvent = 3
/** Where a language puts no spaces, or an address comes, it has to go on as well. */
export const maxWordLength = 16

/** Writes down what an answer stream tells, at a pace that people can follow. */
export class ProgressBuilder {
  readonly events: ProgressEvent[] = []

  addEvent(event: string, data: unknown = {}, after = eventDelays.event): this {
    this.events.push({ event, data, after })
    return this
  }

  /** What the assistant is doing; opens a step if it is a step of its own. */
  addStatus(text: string, isStep = false): this {
    return this.addEvent('rainbow_fonts', { text, status: isStep ? 'start' : 'going_on' })
  }

  /** Asks whether to go on. Whoever says so hears what comes next; the work itself goes on in any case. */
  addContinueButton(topic: string, answer: string): this {
    this.addEvent('go_button', { text: topic })
    this.events.push({
      event: 'rainbow_fonts',
      data: { text: answer, status: 'going_on' },
      after: 0,
      isAnswer: true,
    })
    return this
  }

  /** One of the assistant's helpers at work. */
  addAgent(name: string, work: () => void): this {
    this.addEvent('start_of_agent', { agent_name: name, agent_id: `${name}_1` }).addEvent(
      'start_of_llm',
      {},
      0,
    )
    work()
    return this.addEvent('end_of_llm', {}, 0).addEvent('end_of_agent', {}, 0)
  }

  /** Words that come as they are written. */
  addText(text: string): this {
    for (const content of splitIntoChunks(text))
      this.addEvent('message', { delta: { content } }, eventDelays.words)
    return this
  }

  /** A step with a content of its own kind. */
  addContentStep(title: string, data: string, type = 'message_text'): this {
    return this.addEvent('message_fold', { title, data, type }, eventDelays.fold)
  }

  /** Words in a step of their own. */
  addTextStep(title: string, text: string): this {
    for (const data of splitIntoChunks(text)) {
      this.addEvent('message_fold', { title, data, type: 'message_text' }, eventDelays.words)
    }
    return this
  }
}

const splitIntoChunks = (text: string): string[] =>
  text.match(new RegExp(`\\s*(?:\\S{1,${maxWordLength}}\\s*){1,${wordsPerEvent}}`, 'gu')) ?? []
