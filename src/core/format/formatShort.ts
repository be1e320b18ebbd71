import { ApiProvider } from '../ApiProvider'

const units = [
  [1e12, 'T'],
  [1e9, 'B'],
  [1e6, 'M'],
  [1e3, 'K'],
] as const

const decimalCommaLanguages = ['es', 'fr', 'id', 'pt', 'vi']

/** 1500 → "1.5K", in the UI language. */
export function formatShort(value: number): string {
  const [size, unit] = units.find(([size]) => Math.abs(value) >= size) ?? [1, '']
  const digits = unit ? 1 : 0
  const language = ApiProvider.getLanguageCode() || 'en'
  const text = (value / size).toFixed(digits)
  if (Math.abs(Number(text)) < 1000) {
    // Creating the first `Intl.NumberFormat` takes longer than rendering the whole home page.
    return (decimalCommaLanguages.includes(language) ? text.replace('.', ',') : text) + unit
  }
  const options = { minimumFractionDigits: digits, maximumFractionDigits: digits }
  return new Intl.NumberFormat(language, { useGrouping: 'always', ...options }).format(value / size) + unit
}
