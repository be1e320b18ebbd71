import type { WorkEvent } from './Works'

/** In milliseconds: a person reads along. */
const pace = { event: 400, words: 90, fold: 1100 }
const wordsAtOnce = 3
/** Where a language puts no spaces, or an address comes, it has to go on as well. */
export const longestWord = 16

/** Writes down what an answer stream tells, at a pace that people can follow. */
export class Telling {
  readonly events: WorkEvent[] = []

  tell(event: string, data: unknown = {}, after = pace.event): this {
    this.events.push({ event, data, after })
    return this
  }

  /** What the assistant is doing; opens a step if it is a step of its own. */
  doing(text: string, isStep = false): this {
    return this.tell('rainbow_fonts', { text, status: isStep ? 'start' : 'going_on' })
  }

  /** Asks whether to go on. Whoever says so hears what comes next; the work itself goes on in any case. */
  askToGoOn(topic: string, answer: string): this {
    this.tell('go_button', { text: topic })
    this.events.push({
      event: 'rainbow_fonts',
      data: { text: answer, status: 'going_on' },
      after: 0,
      isAnswer: true,
    })
    return this
  }

  /** One of the assistant's helpers at work. */
  agent(name: string, work: () => void): this {
    this.tell('start_of_agent', { agent_name: name, agent_id: `${name}_1` }).tell('start_of_llm', {}, 0)
    work()
    return this.tell('end_of_llm', {}, 0).tell('end_of_agent', {}, 0)
  }

  /** Words that come as they are written. */
  say(text: string): this {
    for (const content of inPieces(text)) this.tell('message', { delta: { content } }, pace.words)
    return this
  }

  /** A step with a content of its own kind. */
  fold(title: string, data: string, type = 'message_text'): this {
    return this.tell('message_fold', { title, data, type }, pace.fold)
  }

  /** Words in a step of their own. */
  note(title: string, text: string): this {
    for (const data of inPieces(text)) {
      this.tell('message_fold', { title, data, type: 'message_text' }, pace.words)
    }
    return this
  }
}

const inPieces = (text: string): string[] =>
  text.match(new RegExp(`\\s*(?:\\S{1,${longestWord}}\\s*){1,${wordsAtOnce}}`, 'gu')) ?? []
