import { endpoint, optional } from '../../core/api/endpoint'
import {
  coercedText,
  type Decoded,
  flag,
  integer,
  listOf,
  object,
  real,
  recordOf,
  required,
  strictly,
  text,
  withDefault,
} from '../../core/json/Codec'
import { SubscriptionPlan } from './SubscriptionPlan'

/** The badge of a plan. */
const SubscribeConfigGetPlusModel = recordOf({ url: text, level: integer })

/** The picture behind the membership page, and the badges of the plans. */
const SubscribeConfigModel = strictly(recordOf({ url: text, getplus: listOf(SubscribeConfigGetPlusModel) }))

export const getPlanImages = endpoint('GET', '/api/membership/image/background', {}, SubscribeConfigModel)

/** The user's plan and credits. The country's three letters stand in single quotes. */
export const getPlanAndCredits = endpoint(
  'GET',
  '/api/membership/remaining',
  { country_code: text },
  strictly(
    recordOf({
      daily_credits_deposited_today: flag,
      daily_credits_amount: real,
      user_plan: recordOf({
        name: required(text),
        levels: integer,
        purchased_app_id: text,
        purchased_platform: text,
      }),
      /** `credits`, and the whole numbers `monthly_credits`, `daily_credits` and `add_credits`. */
      remaining: object,
    }),
  ),
)

/** What something has cost, or brought. */
const PlanInfo = recordOf({
  usage_kind: required(text),
  usage_value: required(integer),
  credits_consumed: required(integer),
  credits_display: text,
})

export const PlanLogModel = recordOf({
  conversation_id: required(text),
  conversation_title: required(text),
  /** ISO; shown in UTC when it names a zone. */
  log_date: required(text),
  /** "deduction" for credits spent. */
  log_type: text,
  info: listOf(PlanInfo),
})
export type PlanLogModel = Decoded<typeof PlanLogModel>

/** Pages begin with 0; `type` is "all", "deduction" or "deposit". */
export const getUsageLogs = endpoint(
  'GET',
  '/api/membership/usage/logs',
  { size: text, page: text, type: text },
  strictly(recordOf({ count: required(real), logs: required(listOf(PlanLogModel)) })),
)

/** The plans on sale in a country, by its three letters. */
export const getPlans = endpoint(
  'GET',
  '/api/android/membership/plan',
  { country_code: text },
  strictly(recordOf({ plans: withDefault([], listOf(SubscriptionPlan)) })),
)

/** The subscription that counts now. */
export const getSubscriptionStatus = endpoint(
  'GET',
  '/api/android/membership/subscription-status',
  {},
  strictly(recordOf({ plan: recordOf({ android_product_id: text, levels: integer, duration: integer }) })),
)

/** Announces a purchase. `currency` is the price as the store writes it. */
export const createOrder = endpoint(
  'POST',
  '/api/android/membership/order',
  { type: text, plan_id: text, country: text, currency: text },
  recordOf({ order_id: coercedText, message: text }),
)

/** Answered with 200 when the store confirms it: the plan has begun then. */
export const verifyPurchase = endpoint('POST', '/api/android/membership/verify-purchase', {
  purchase_token: optional(text),
  product_id: optional(text),
  order_id: optional(text),
  purchase_type: text,
  country_code: text,
  /** What `createOrder` answered. */
  zorvi_order_id: optional(text),
})

export const restorePurchases = endpoint('POST', '/api/android/membership/restore-purchases', {
  /** Each with the first four fields of `verifyPurchase`. */
  purchases: listOf(object),
})
