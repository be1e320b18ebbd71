import { call } from '../../core/api/call'
import {
  flag,
  integer,
  listOf,
  object,
  real,
  recordOf,
  required,
  strictly,
  text,
} from '../../core/json/Codec'

/** The picture behind the membership page, and the badge of each plan. */
export const getPlanPictures = call(
  'GET',
  '/api/membership/image/background',
  {},
  strictly(recordOf({ url: text, getplus: listOf(recordOf({ url: text, level: integer })) })),
)

/** The user's plan and credits. The country's three letters stand in single quotes. */
export const getRemaining = call(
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
