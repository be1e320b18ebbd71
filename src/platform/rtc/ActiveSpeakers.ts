/** Bridges the pauses between syllables, during which nobody has stopped speaking. */
const speechPauseMs = 600

/** Derives who is speaking from frequent samples of who is loud. */
export class ActiveSpeakers {
  private readonly lastHeardAt = new Map<number, number>()
  private speaking: number[] = []

  constructor(private readonly onChange: (userIds: number[]) => void) {}

  update(loudUserIds: readonly number[], now = performance.now()): void {
    for (const userId of loudUserIds) this.lastHeardAt.set(userId, now)
    const speaking = [...this.lastHeardAt.keys()].filter(
      (userId) => now - this.lastHeardAt.get(userId)! < speechPauseMs,
    )
    if (speaking.join() === this.speaking.join()) return
    this.speaking = speaking
    this.onChange(speaking)
  }
}
