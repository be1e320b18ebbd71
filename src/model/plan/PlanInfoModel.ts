import { type Decoded, integer, object, recordOf, required, strictly, text } from '../../core/json/Codec'

const PlanInfoFields = strictly(
  recordOf({
    userPlanName: required(text),
    userPlanRegulation: object,
    userPlanLevel: required(integer),
    userPlanRemaining: object,
    userPlanRemainingCredits: text,
    purchased_app_id: required(text),
    purchased_platform: required(text),
  }),
)

/**
 * The user's subscription plan and credits, as last reported by the back end. Stored as `JSON.stringify(plan)`.
 */
export class PlanInfoModel {
  userPlanName = 'Free'
  userPlanRegulation: Record<string, unknown> | null = null
  /** 0 is the free plan. */
  userPlanLevel = 0
  /** Holds the integers "monthly_credits", "daily_credits" and "add_credits". */
  userPlanRemaining: Record<string, unknown> | null = null
  userPlanRemainingCredits: string | null = null
  purchased_app_id = ''
  purchased_platform = ''

  constructor(details: Partial<Decoded<typeof PlanInfoFields>> = {}) {
    Object.assign(this, details)
  }

  static read(json: unknown): PlanInfoModel | undefined {
    const fields = PlanInfoFields.read(json)
    return fields && new PlanInfoModel(fields)
  }

  get totalCredits(): string {
    return String(this.remainingCredits)
  }

  get remainingCredits(): number {
    return this.sumCredits('monthly_credits', 'daily_credits', 'add_credits')
  }

  /** Credits that expire at the end of the day or month. */
  get timeSensitiveCredits(): string {
    return String(this.sumCredits('monthly_credits', 'daily_credits'))
  }

  /** Permanent credits. */
  get addCredits(): string {
    return String(this.sumCredits('add_credits'))
  }

  private sumCredits(...kinds: string[]): number {
    return kinds.reduce((sum, kind) => sum + (integer.read(this.userPlanRemaining?.[kind]) ?? 0), 0)
  }
}
