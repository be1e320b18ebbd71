/** Exchange rate for a US dollar, and the step to which prices are rounded. */
const currencies: Record<string, { rate: number; step: number; countries: string }> = {
  USD: { rate: 1, step: 0.01, countries: '' },
  EUR: { rate: 1, step: 0.01, countries: 'AT BE CY DE EE ES FI FR GR HR IE IT LT LU LV MT NL PT SI SK' },
  GBP: { rate: 0.9, step: 0.1, countries: 'GB' },
  CAD: { rate: 1.4, step: 0.1, countries: 'CA' },
  AUD: { rate: 1.5, step: 0.1, countries: 'AU' },
  BRL: { rate: 5, step: 0.1, countries: 'BR' },
  MXN: { rate: 18, step: 1, countries: 'MX' },
  PHP: { rate: 56, step: 1, countries: 'PH' },
  MYR: { rate: 4.4, step: 0.1, countries: 'MY' },
  THB: { rate: 34, step: 1, countries: 'TH' },
  CNY: { rate: 7, step: 1, countries: 'CN' },
  JPY: { rate: 150, step: 10, countries: 'JP' },
  KRW: { rate: 1350, step: 100, countries: 'KR' },
  IDR: { rate: 15800, step: 1000, countries: 'ID' },
  VND: { rate: 25000, step: 1000, countries: 'VN' },
}

/** Country of the fake store account, based on the browser's first language. */
export function countryFromLanguages(acceptedLanguages = ''): string {
  try {
    return new Intl.Locale(acceptedLanguages.split(/[,;]/)[0]!.trim()).maximize().region ?? 'US'
  } catch {
    return 'US'
  }
}

/** Converts US dollars to the currency of the country, formatted for the language. */
export function localPrice(country: string, language: string, dollars: number) {
  const currency =
    Object.keys(currencies).find((code) => currencies[code]!.countries.includes(country)) ?? 'USD'
  const { rate, step } = currencies[currency]!
  const amount = Number((Math.round((dollars * rate) / step) * step).toFixed(2))
  const priceFormat = new Intl.NumberFormat(`${language}-${country}`, { style: 'currency', currency })
  return { amount, currency, text: priceFormat.format(amount) }
}
