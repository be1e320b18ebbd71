/** "555-1234", "0171 / 12 34 56", "12/07/2026" and "24/7" */
const numbers = /^\s*(?:(?:\+|0\d)[\d\s()/-]+|[\d\s()]*\d(?:[-/]\d+)+)[\s.!]*$/
/** "1250/3" and "100-20", but not "2026-12" */
const largePair = /^\s*(?!(?:19|20)\d\d\D)([1-9]\d{2,})[-/](\d+)[\s.!]*$/

function isSum(question: string): boolean {
  const [, first, second] = largePair.exec(question) ?? []
  return Number(first) > Number(second) || !numbers.test(question)
}

/** "15% of 80", "3 x (4 + 2.5)", "split 96 by 4": undefined for whatever is no sum. */
export function calculate(question: string): string | undefined {
  if (!isSum(question)) return undefined
  const share =
    /(?:split|share|divide)\s+(?:the bill of\s+|a bill of\s+)?([\d.,]+)\D{0,12}?\s(?:by|between|among|in|for|with)\s+(\d+)/i.exec(
      question,
    )
  const text = share
    ? `${share[1]}/${share[2]}`
    : question
        .replace(
          /^[^\w(]*(?:(?:what(?:['’]?s| is| are)|how much (?:is|are)|calculate|cuánto (?:es|son)|quanto é|combien font|(?:was|wie ?viel) (?:ist|sind|macht)|berapa)\s+)?/i,
          '',
        )
        .replace(/%\s*(?:of|de|von|dari)\b/gi, '/100*')
        .replace(/[=?!.\s]+$/, '')
  const sum = text
    .replace(/(\d)\s*[x×]\s*(?=[\d(])/gi, '$1*')
    .replace(/÷|divided by/gi, '/')
    .replace(/\btimes\b/gi, '*')
    .replace(/\bplus\b/gi, '+')
    .replace(/\bminus\b/gi, '-')
    .replace(/(\d),(?=\d{3}\b)/g, '$1')
    .replace(/\s|[€$£]/g, '')
  if (!/^[\d.+*/()-]+$/.test(sum) || !/\d[+*/-]+\(?[\d(]/.test(sum)) return undefined
  const value = new Sum(sum).read()
  return value === undefined ? undefined : value.toLocaleString('en', { maximumFractionDigits: 2 })
}

/** Reads a sum from left to right; products first. */
class Sum {
  private at = 0

  constructor(private readonly text: string) {}

  read(): number | undefined {
    const value = this.terms()
    return this.at === this.text.length && Number.isFinite(value) ? value : undefined
  }

  private terms(): number {
    let value = this.factors()
    for (let sign = this.take('+-'); sign; sign = this.take('+-')) {
      value += sign === '+' ? this.factors() : -this.factors()
    }
    return value
  }

  private factors(): number {
    let value = this.value()
    for (let sign = this.take('*/'); sign; sign = this.take('*/')) {
      value = sign === '*' ? value * this.value() : value / this.value()
    }
    return value
  }

  private value(): number {
    if (this.take('-')) return -this.value()
    if (this.take('(')) {
      const inner = this.terms()
      return this.take(')') ? inner : Number.NaN
    }
    const number = /^\d*\.?\d+/.exec(this.text.slice(this.at))?.[0] ?? ''
    this.at += number.length
    return number ? Number(number) : Number.NaN
  }

  private take(signs: string): string | undefined {
    const sign = this.text[this.at]
    if (!sign || !signs.includes(sign)) return undefined
    this.at++
    return sign
  }
}
