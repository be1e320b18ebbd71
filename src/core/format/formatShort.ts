import { ApiProvider } from '../ApiProvider'

const units = [
  [1e12, 'T'],
  [1e9, 'B'],
  [1e6, 'M'],
  [1e3, 'K'],
] as const

/** 1,500 as "1.5K", in the language of the interface. */
export function formatShort(value: number): string {
  const [size, unit] = units.find(([size]) => Math.abs(value) >= size) ?? [1, '']
  const digits = unit ? 1 : 0
  const options = {
    useGrouping: 'always',
    minimumFractionDigits: digits,
    maximumFractionDigits: digits,
  } as const
  return new Intl.NumberFormat(ApiProvider.getLanguageCode() || 'en', options).format(value / size) + unit
}
