/** The assistant could not do what the user asked for: the plan or the credits are used up. */
export class InsufficientCreditsEvent {
  constructor(
    /** Where it happened, for analytics. */
    readonly scene: string,
    readonly estimatedCredits: string | undefined,
  ) {}
}
