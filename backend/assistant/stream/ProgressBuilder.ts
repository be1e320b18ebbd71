import type { ProgressEvent } from './ProgressStreams'

/** In ms. Text comes faster than people read, but they see it grow. */
const eventDelays = { event: 400, words: 90, fold: 1100 }
const wordsPerEvent = 3
/** Longer words, such as URLs or text without spaces, are streamed in several parts. */
export const maxStreamedWordLength = 16

/** Builds the events of a progress stream, with delays that users can follow. */
export class ProgressBuilder {
  readonly events: ProgressEvent[] = []

  addEvent(event: string, data: unknown = {}, after = eventDelays.event): this {
    this.events.push({ event, data, after })
    return this
  }

  /** Shows what the assistant is doing. With `isStep`, this starts a new step. */
  addStatus(text: string, { isStep = false } = {}): this {
    return this.addEvent('rainbow_fonts', { text, status: isStep ? 'start' : 'going_on' })
  }

  /** Shows a button to continue. The task continues anyway: the button only sends `answer` to the user who taps it. */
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

  /** Adds an agent's start and end events, and calls `addEvents` for those in between. */
  addAgent(name: string, addEvents: () => void): this {
    this.addEvent('start_of_agent', { agent_name: name, agent_id: `${name}_1` }).addEvent(
      'start_of_llm',
      {},
      0,
    )
    addEvents()
    return this.addEvent('end_of_llm', {}, 0).addEvent('end_of_agent', {}, 0)
  }

  /** Streams text in small chunks. */
  addText(text: string): this {
    for (const content of splitIntoChunks(text))
      this.addEvent('message', { delta: { content } }, eventDelays.words)
    return this
  }

  /** Adds a step with any type of content, such as images. */
  addContentStep(title: string, data: string, type = 'message_text'): this {
    return this.addEvent('message_fold', { title, data, type }, eventDelays.fold)
  }

  /** Streams text into a step of its own. */
  addTextStep(title: string, text: string): this {
    for (const data of splitIntoChunks(text)) {
      this.addEvent('message_fold', { title, data, type: 'message_text' }, eventDelays.words)
    }
    return this
  }
}

const splitIntoChunks = (text: string): string[] =>
  text.match(new RegExp(`\\s*(?:\\S{1,${maxStreamedWordLength}}\\s*){1,${wordsPerEvent}}`, 'gu')) ?? []
