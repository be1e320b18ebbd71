/** Between two syllables nobody has stopped speaking. */
const speechPauseMs = 600

/** Tells who speaks, from short looks at who is loud. */
export class ActiveSpeakers {
  private readonly lastHeardAt = new Map<number, number>()
  private speaking: number[] = []

  constructor(private readonly onChange: (userIds: number[]) => void) {}

  update(loud: readonly number[], now = performance.now()): void {
    for (const userId of loud) this.lastHeardAt.set(userId, now)
    const speaking = [...this.lastHeardAt.keys()].filter(
      (userId) => now - this.lastHeardAt.get(userId)! < speechPauseMs,
    )
    if (speaking.join() === this.speaking.join()) return
    this.speaking = speaking
    this.onChange(speaking)
  }
}
