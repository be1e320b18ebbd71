/** Keeps messages until the other side has acknowledged them, to send them again after a reconnect. */
export class UnackedMessages<Message> {
  /** Number of acknowledged messages, which come before those in `messages`. */
  private ackedCount = 0
  private readonly messages: Message[] = []

  get size(): number {
    return this.messages.length
  }

  add(message: Message): void {
    this.messages.push(message)
  }

  /**
   * Drops the messages that the other side has received: the first `receivedCount` that were ever added. Returns the
   * others.
   */
  ack(receivedCount: number): readonly Message[] {
    const newlyAcked = this.messages.splice(0, Math.max(0, receivedCount - this.ackedCount))
    this.ackedCount += newlyAcked.length
    return this.messages
  }
}
