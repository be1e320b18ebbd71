/** What one side has told the other, for as long as it may be lost on the way: a torn connection costs no word. */
export class UnackedMessages<Message> {
  /** Before the first of those that are kept. */
  private ackedCount = 0
  private readonly messages: Message[] = []

  get size(): number {
    return this.messages.length
  }

  add(message: Message): void {
    this.messages.push(message)
  }

  /** The other side has heard so many since the beginning. Returns those that it lacks. */
  ack(heard: number): readonly Message[] {
    this.ackedCount += this.messages.splice(0, Math.max(0, heard - this.ackedCount)).length
    return this.messages
  }
}
