import { expect, test } from 'vitest'
import { S } from '../../l10n/S'
import { billingCycle, priceTexts } from './priceTexts'

await S.load('en')

const sold = (...phases: [billingPeriod: string, dollars: number][]) => ({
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
  [sold(), { normal: '$0', period: 'Zorvi Plus' }, 'Other'],
  [sold(['P1M', 9]), { normal: '$9', period: 'month' }, 'Monthly'],
  [sold(['P3M', 26]), { normal: '$26', period: 'quarter' }, 'Monthly'],
  [sold(['P1W', 3]), { normal: '$3', period: 'week' }, 'Monthly'],
  [sold(['soon', 3]), { normal: '$3', period: 'soon' }, 'Other'],
  [sold(['P1W', 0], ['P1Y', 95]), { normal: '$95', offer: '7 days free', period: 'year' }, 'Yearly'],
  [
    sold(['P1M', 4], ['P1M', 9]),
    { normal: '$9', offer: '$4', period: 'month', description: 'first month limited offer' },
    'Monthly',
  ],
])('says what is paid at first and later', (product, texts, cycle) => {
  expect(priceTexts(product)).toEqual(texts)
  expect(billingCycle(product)).toBe(cycle)
})
