import { S } from '../../l10n/S'
import type { PricingPhase, StoreProduct } from '../../platform/store/AppStore'

/** What a price card says. */
export interface PriceTexts {
  /** What goes on to be paid. */
  normal: string
  /** What is paid at first, where that is less. */
  offer?: string
  /** How long each payment lasts, in words. */
  period: string
  /** What the offer is. */
  description?: string
}

export function priceTexts(product: StoreProduct): PriceTexts {
  const phases = phasesOf(product)
  const last = phases.at(-1)
  const price = { normal: last?.formattedPrice ?? product.price, period: periodText(last, product) }
  const first = phases[0]
  if (phases.length < 2 || !first) return price
  if (first.priceMicros === 0) return { ...price, offer: S.current.daysFree }
  const description = last!.billingPeriod.endsWith('M')
    ? S.current.firstMonthLimitedOffer
    : S.current.firstYearLimitedOffer
  return { ...price, offer: first.formattedPrice, description }
}

/** How analytics calls it. */
export function billingCycle(product: StoreProduct): 'Monthly' | 'Yearly' | 'Other' {
  const unit = unitOf(phasesOf(product).at(-1)?.billingPeriod ?? '')
  if (unit === 'Y') return 'Yearly'
  return unit === 'M' || unit === 'W' ? 'Monthly' : 'Other'
}

const phasesOf = ({ offers }: StoreProduct): readonly PricingPhase[] => offers?.[0] ?? []

const unitOf = (period: string) => /P\d+([YMWD])/.exec(period)?.[1]

function periodText(phase: PricingPhase | undefined, { description }: StoreProduct): string {
  if (!phase) return description
  const { billingPeriod } = phase
  const units: Record<string, string> = {
    Y: S.current.year,
    M: billingPeriod === 'P1M' ? S.current.month : S.current.quarter,
    W: 'week',
    D: 'day',
  }
  return units[unitOf(billingPeriod) ?? ''] ?? billingPeriod
}
