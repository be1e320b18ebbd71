/** Between two syllables nobody has stopped speaking. */
const breath = 600

/** Tells who speaks, from short looks at who is loud. */
export class Speakers {
  private readonly heardAt = new Map<number, number>()
  private speaking: number[] = []

  constructor(private readonly onChange: (userIds: number[]) => void) {}

  hear(loud: readonly number[], now = performance.now()): void {
    for (const userId of loud) this.heardAt.set(userId, now)
    const speaking = [...this.heardAt.keys()].filter((userId) => now - this.heardAt.get(userId)! < breath)
    if (speaking.join() === this.speaking.join()) return
    this.speaking = speaking
    this.onChange(speaking)
  }
}
