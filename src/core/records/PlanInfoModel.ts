import { JsonFields } from '../json/JsonFields'

/**
 * The user's membership plan and credits, as the back end last told them. Nothing is computed but the sums.
 * `JSON.stringify(plan)` is the stored form.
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

  constructor(details: Partial<PlanInfoFields> = {}) {
    Object.assign(this, details)
  }

  static fromJson(json: unknown): PlanInfoModel {
    const fields = new JsonFields(json)
    return new PlanInfoModel({
      userPlanName: required(fields.text('userPlanName'), 'userPlanName'),
      userPlanRegulation: fields.object('userPlanRegulation') ?? null,
      userPlanLevel: required(fields.integer('userPlanLevel'), 'userPlanLevel'),
      userPlanRemaining: fields.object('userPlanRemaining') ?? null,
      userPlanRemainingCredits: fields.text('userPlanRemainingCredits') ?? null,
      purchased_app_id: required(fields.text('purchased_app_id'), 'purchased_app_id'),
      purchased_platform: required(fields.text('purchased_platform'), 'purchased_platform'),
    })
  }

  get totalCredits(): string {
    return String(this.totalCreditsUsed)
  }

  get totalCreditsUsed(): number {
    return this.sum('monthly_credits', 'daily_credits', 'add_credits')
  }

  /** Those that run out with the day or the month. */
  get timeSensitiveCredits(): string {
    return String(this.sum('monthly_credits', 'daily_credits'))
  }

  /** Those that stay. */
  get addCredits(): string {
    return String(this.sum('add_credits'))
  }

  private sum(...kinds: string[]): number {
    const remaining = new JsonFields(this.userPlanRemaining ?? {})
    return kinds.reduce((sum, kind) => sum + (remaining.integer(kind) ?? 0), 0)
  }
}

type PlanInfoFields = Pick<
  PlanInfoModel,
  | 'userPlanName'
  | 'userPlanRegulation'
  | 'userPlanLevel'
  | 'userPlanRemaining'
  | 'userPlanRemainingCredits'
  | 'purchased_app_id'
  | 'purchased_platform'
>

function required<T>(value: T | undefined, key: string): T {
  if (value === undefined) throw new TypeError(`"${key}" is missing`)
  return value
}
