/*
 * Checks the price texts and the analytics billing cycle against the same table of products, so
 * each row shows both results for one list of pricing phases. The rows cover products without
 * phases, single phases, an unreadable period, a free trial and a reduced first price.
 */
import { expect, test } from 'vitest'
import { S } from '../../l10n/S'
import { analyticsBillingCycle, priceTexts } from './priceTexts'

// The expected texts are English, and `priceTexts` reads them from `S.current`, so they must be
// loaded before the tests run.
await S.load('en')

/**
 * Without phases, `offers` is left out entirely, which exercises the fallback to the product's own
 * price and description.
 */
const productWithPhases = (...phases: [billingPeriod: string, dollars: number][]) => ({
  id: 'plus',
  price: '$0',
  rawPrice: 0,
  currencyCode: 'USD',
  title: 'Plus',
  description: 'Zorvi Plus',
  ...(phases.length && {
    offers: [
      phases.map(([billingPeriod, dollars]) => ({
        billingPeriod,
        formattedPrice: `$${dollars}`,
        priceMicros: dollars * 1e6,
      })),
    ],
  }),
})

test.each([
  [productWithPhases(), { regularPrice: '$0', billingPeriod: 'Zorvi Plus' }, 'Other'],
  [productWithPhases(['P1M', 9]), { regularPrice: '$9', billingPeriod: 'month' }, 'Monthly'],
  [productWithPhases(['P3M', 26]), { regularPrice: '$26', billingPeriod: 'quarter' }, 'Monthly'],
  [productWithPhases(['P1W', 3]), { regularPrice: '$3', billingPeriod: 'week' }, 'Monthly'],
  [productWithPhases(['soon', 3]), { regularPrice: '$3', billingPeriod: 'soon' }, 'Other'],
  [
    productWithPhases(['P1W', 0], ['P1Y', 95]),
    { regularPrice: '$95', introPrice: '7 days free', billingPeriod: 'year' },
    'Yearly',
  ],
  [
    productWithPhases(['P1M', 4], ['P1M', 9]),
    {
      regularPrice: '$9',
      introPrice: '$4',
      billingPeriod: 'month',
      offerDescription: 'first month limited offer',
    },
    'Monthly',
  ],
])('case %#: price texts are $1 and the billing cycle is $2', (product, texts, cycle) => {
  // `toEqual` ignores keys that are undefined, so optional texts missing from a row must be absent
  // or undefined.
  expect(priceTexts(product)).toEqual(texts)
  expect(analyticsBillingCycle(product)).toBe(cycle)
})
