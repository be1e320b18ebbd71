import { endpoint, optional } from '../../core/api/endpoint'
import {
  coercedText,
  type Decoded,
  flag,
  integer,
  listOf,
  number,
  object,
  recordOf,
  required,
  strictly,
  text,
  withDefault,
} from '../../core/json/Codec'
import { SubscriptionPlan } from './SubscriptionPlan'

/** A plan's badge. */
const SubscribeConfigGetPlusModel = recordOf({ url: text, level: integer })

/** The background image of the membership page, and the plans' badges. */
const SubscribeConfigModel = strictly(recordOf({ url: text, getplus: listOf(SubscribeConfigGetPlusModel) }))

export const getMembershipImages = endpoint(
  'GET',
  '/api/membership/image/background',
  {},
  SubscribeConfigModel,
)

/** The user's plan and credits. `country_code` is a three-letter code in single quotes. */
export const getPlanAndCredits = endpoint(
  'GET',
  '/api/membership/remaining',
  { country_code: text },
  strictly(
    recordOf({
      daily_credits_deposited_today: flag,
      daily_credits_amount: number,
      user_plan: recordOf({
        name: required(text),
        levels: integer,
        purchased_app_id: text,
        purchased_platform: text,
      }),
      /** Contains `credits`, and the integers `monthly_credits`, `daily_credits` and `add_credits`. */
      remaining: object,
    }),
  ),
)

/** Credits spent or received. */
const PlanInfo = recordOf({
  usage_kind: required(text),
  usage_value: required(integer),
  credits_consumed: required(integer),
  credits_display: text,
})

export const PlanLogModel = recordOf({
  conversation_id: required(text),
  conversation_title: required(text),
  /** ISO date. Shown in UTC if it has a time zone. */
  log_date: required(text),
  /** "deduction" for credits spent. */
  log_type: text,
  info: listOf(PlanInfo),
})
export type PlanLogModel = Decoded<typeof PlanLogModel>

/** `page` starts at 0, `type` is "all", "deduction" or "deposit". */
export const getCreditTransactions = endpoint(
  'GET',
  '/api/membership/usage/logs',
  { size: text, page: text, type: text },
  strictly(recordOf({ count: required(number), logs: required(listOf(PlanLogModel)) })),
)

/** The plans available in a country, given by its three-letter code. */
export const getPlans = endpoint(
  'GET',
  '/api/android/membership/plan',
  { country_code: text },
  strictly(recordOf({ plans: withDefault([], listOf(SubscriptionPlan)) })),
)

export const getActiveSubscription = endpoint(
  'GET',
  '/api/android/membership/subscription-status',
  {},
  strictly(recordOf({ plan: recordOf({ android_product_id: text, levels: integer, duration: integer }) })),
)

/** Creates an order before the purchase. `currency` is the price as formatted by the store. */
export const createOrder = endpoint(
  'POST',
  '/api/android/membership/order',
  { type: text, plan_id: text, country: text, currency: text },
  recordOf({ order_id: coercedText, message: text }),
)

/** Status 200 means that the store has confirmed the purchase and the plan is active. */
export const verifyPurchase = endpoint('POST', '/api/android/membership/verify-purchase', {
  purchase_token: optional(text),
  product_id: optional(text),
  order_id: optional(text),
  purchase_type: text,
  country_code: text,
  /** The `order_id` from `createOrder`. */
  zorvi_order_id: optional(text),
})

export const restorePurchases = endpoint('POST', '/api/android/membership/restore-purchases', {
  /** Each with the first four fields of `verifyPurchase`. */
  purchases: listOf(object),
})
