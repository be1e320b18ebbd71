/** "555-1234", "0171 / 12 34 56", "12/07/2026" and "24/7" */
const phoneNumberOrDate = /^\s*(?:(?:\+|0\d)[\d\s()/-]+|[\d\s()]*\d(?:[-/]\d+)+)[\s.!]*$/
/** "1250/3" and "100-20", but not "2026-12" */
const subtractionOrDivision = /^\s*(?!(?:19|20)\d\d\D)([1-9]\d{2,})[-/](\d+)[\s.!]*$/

function isCalculation(question: string): boolean {
  const [, first, second] = subtractionOrDivision.exec(question) ?? []
  return Number(first) > Number(second) || !phoneNumberOrDate.test(question)
}

/** "15% of 80", "3 x (4 + 2.5)", "split 96 by 4": undefined for whatever is no sum. */
export function calculate(question: string): string | undefined {
  if (!isCalculation(question)) return undefined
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
  const value = new ExpressionParser(sum).evaluate()
  return value === undefined ? undefined : value.toLocaleString('en', { maximumFractionDigits: 2 })
}

/** Reads a sum from left to right; products first. */
class ExpressionParser {
  private position = 0

  constructor(private readonly text: string) {}

  evaluate(): number | undefined {
    const value = this.parseSum()
    return this.position === this.text.length && Number.isFinite(value) ? value : undefined
  }

  private parseSum(): number {
    let value = this.parseProduct()
    for (let sign = this.consume('+-'); sign; sign = this.consume('+-')) {
      value += sign === '+' ? this.parseProduct() : -this.parseProduct()
    }
    return value
  }

  private parseProduct(): number {
    let value = this.parseValue()
    for (let sign = this.consume('*/'); sign; sign = this.consume('*/')) {
      value = sign === '*' ? value * this.parseValue() : value / this.parseValue()
    }
    return value
  }

  private parseValue(): number {
    if (this.consume('-')) return -this.parseValue()
    if (this.consume('(')) {
      const inner = this.parseSum()
      return this.consume(')') ? inner : Number.NaN
    }
    const number = /^\d*\.?\d+/.exec(this.text.slice(this.position))?.[0] ?? ''
    this.position += number.length
    return number ? Number(number) : Number.NaN
  }

  private consume(signs: string): string | undefined {
    const sign = this.text[this.position]
    if (!sign || !signs.includes(sign)) return undefined
    this.position++
    return sign
  }
}
