/*
 * Turns a store product into the texts of a price card and into a billing cycle for analytics.
 * Both start from the phases of the product's first offer, where the last phase is the regular
 * price and an earlier one is introductory.
 */
import { S } from '../../l10n/S'
import type { PricingPhase, StoreProduct } from '../../platform/store/AppStore'

export interface PriceTexts {
  /** The price after an introductory offer, if there is one. */
  regularPrice: string
  /** The introductory price. */
  introPrice?: string
  /** For example "month" or "quarter". */
  billingPeriod: string
  /** Describes the introductory offer. */
  offerDescription?: string
}

export function priceTexts(product: StoreProduct): PriceTexts {
  // Empty if the store gives no offers. The price and description of the product itself are used
  // then.
  const phases = pricingPhasesOf(product)
  const last = phases.at(-1)
  const price = {
    regularPrice: last?.formattedPrice ?? product.price,
    billingPeriod: billingPeriodText(last, product),
  }
  const first = phases[0]
  if (phases.length < 2 || !first) return price
  if (first.priceMicros === 0) return { ...price, introPrice: S.current.daysFree }
  // The wording follows the regular phase, not the introductory one. Phases of $4 and $9, both
  // `P1M`, give "$4" with the first month text.
  const offerDescription = last!.billingPeriod.endsWith('M')
    ? S.current.firstMonthLimitedOffer
    : S.current.firstYearLimitedOffer
  return { ...price, introPrice: first.formattedPrice, offerDescription }
}

/** The billing period for analytics. */
export function analyticsBillingCycle(product: StoreProduct): 'Monthly' | 'Yearly' | 'Other' {
  // Quarters and weeks count as monthly: `P3M` has the unit M. An unreadable period has no unit
  // and ends up as "Other".
  const unit = periodUnit(pricingPhasesOf(product).at(-1)?.billingPeriod ?? '')
  if (unit === 'Y') return 'Yearly'
  return unit === 'M' || unit === 'W' ? 'Monthly' : 'Other'
}

const pricingPhasesOf = ({ offers }: StoreProduct): readonly PricingPhase[] => offers?.[0] ?? []

/**
 * Gives Y for `P1Y` and undefined for a text such as "soon".
 */
const periodUnit = (period: string) => /P\d+([YMWD])/.exec(period)?.[1]

function billingPeriodText(phase: PricingPhase | undefined, { description }: StoreProduct): string {
  if (!phase) return description
  const { billingPeriod } = phase
  const units: Record<string, string> = {
    Y: S.current.year,
    M: billingPeriod === 'P1M' ? S.current.month : S.current.quarter,
    W: 'week',
    D: 'day',
  }
  // A period without a known unit is shown as the store wrote it.
  return units[periodUnit(billingPeriod) ?? ''] ?? billingPeriod
}
