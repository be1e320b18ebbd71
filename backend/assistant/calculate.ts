/*
 * Answers arithmetic questions written in everyday language. `calculate` first rejects phone
 * numbers and dates, then rewrites the text step by step into a bare expression of digits,
 * operators and parentheses. `ExpressionParser` evaluates that, and the result is formatted for
 * the language. Whatever doesn't fit along the way ends as undefined.
 */
import type { Language } from './languages/translations'

/** "555-1234", "0171 / 12 34 56", "12/07/2026" and "24/7" */
const phoneNumberOrDate = /^\s*(?:(?:\+|0\d)[\d\s()/-]+|[\d\s()]*\d(?:[-/]\d+)+)[\s.!]*$/
/** "1250/3" and "100-20", but not "2026-12" */
const subtractionOrDivision = /^\s*(?!(?:19|20)\d\d\D)([1-9]\d{2,})[-/](\d+)[\s.!]*$/

function isCalculation(question: string): boolean {
  // "100-20" counts because 100 is greater than 20. "555-1234" doesn't, and then matches the phone
  // pattern. Without a match both numbers are NaN, the comparison is false, and the other pattern
  // decides.
  const [, first, second] = subtractionOrDivision.exec(question) ?? []
  const isSubtractionOrDivision = Number(first) > Number(second)
  return isSubtractionOrDivision || !phoneNumberOrDate.test(question)
}

/** Removes the separators of thousands, and writes decimals with a dot: "1.200,50" becomes "1200.50" in Spanish. */
function normalizeNumbers(text: string, language: Language): string {
  const hasDecimalComma = (1.5).toLocaleString(language).includes(',')
  // A comma goes only before exactly three digits: "1,250" becomes "1250".
  if (!hasDecimalComma) return text.replace(/(\d),(?=\d{3}\b)/g, '$1')
  // Mexicans write "1,200" in Spanish.
  return text
    .replace(/(?<![\d.,])[1-9]\d{0,2}([.,])\d{3}(?:\1\d{3})*(?!\d)/g, (number) => number.replace(/[.,]/g, ''))
    .replace(/(\d),(?=\d)/g, '$1.')
}

/** Calculates "15% of 80", "3 x (4 + 2.5)" and "split 96 by 4". Undefined if the text is something else. */
export function calculate(question: string, language: Language): string | undefined {
  if (!isCalculation(question)) return undefined
  const split =
    /(?:split|share|divide)\s+(?:the bill of\s+|a bill of\s+)?([\d.,]+)\D{0,12}?\s(?:by|between|among|in|for|with)\s+(\d+)/i.exec(
      question,
    )
  // "split 96 € between 4 people" becomes "96/4". Otherwise "15% of 80" becomes "15/100*80", while
  // "15% off 80" keeps its percent sign and is rejected below.
  const text = split
    ? `${split[1]}/${split[2]}`
    : question
        .replace(
          /^[^\w(-]*(?:(?:what(?:['’]?s| is| are)|how much (?:is|are)|calculate|cuánto (?:es|son)|quanto é|combien font|(?:was|wie ?viel) (?:ist|sind|macht)|berapa)\s+)?/i,
          '',
        )
        .replace(/[%％]\s*(?:of|de|von|dari|daripada|ng|của|ของ)(?!\p{L})/giu, '/100*')
        // "80の15%"
        .replace(/([\d.,]+)\s*[の의的]\s*([\d.,]+)\s*[%％]/g, '$1*$2/100')
        .replace(/[=?？!.\s]+$/, '')
  // Spaces are removed last, because `\btimes\b` wouldn't match in "3times4".
  const expression = normalizeNumbers(text, language)
    .replace(/(\d)\s*[x×]\s*(?=[\d(])/gi, '$1*')
    .replace(/÷|divided by/gi, '/')
    .replace(/\btimes\b/gi, '*')
    .replace(/\bplus\b/gi, '+')
    .replace(/\bminus\b/gi, '-')
    .replace(/\s|[€$£]/g, '')
  const hasOnlyNumbersAndOperators = /^[\d.+*/()-]+$/.test(expression)
  // A lone number such as "2026" is no question.
  const hasOperation = /\d[+*/-]+\(?[\d(]/.test(expression)
  if (!hasOnlyNumbersAndOperators || !hasOperation) return undefined
  const value = new ExpressionParser(expression).evaluate()
  return value === undefined ? undefined : value.toLocaleString(language, { maximumFractionDigits: 2 })
}

/** Recursive descent parser for the four basic operations and parentheses. */
class ExpressionParser {
  /**
   * Shared by all parse methods: each continues where the previous one stopped.
   */
  private position = 0

  constructor(private readonly text: string) {}

  evaluate(): number | undefined {
    const value = this.parseSum()
    // Rejects leftover text, as in "1.2.3", as well as the infinity from "1/0" and NaN.
    return this.position === this.text.length && Number.isFinite(value) ? value : undefined
  }

  private parseSum(): number {
    let value = this.parseProduct()
    // Looping keeps the order from left to right: "10-4-3" is 3, not 9. Products are parsed as
    // operands, so they bind tighter.
    for (let operator = this.consume('+-'); operator; operator = this.consume('+-')) {
      value += operator === '+' ? this.parseProduct() : -this.parseProduct()
    }
    return value
  }

  private parseProduct(): number {
    let value = this.parseValue()
    for (let operator = this.consume('*/'); operator; operator = this.consume('*/')) {
      value = operator === '*' ? value * this.parseValue() : value / this.parseValue()
    }
    return value
  }

  private parseValue(): number {
    // Calls itself, so that a sign may follow an operator: "3*-2" is -6.
    if (this.consume('-')) return -this.parseValue()
    if (this.consume('(')) {
      const inner = this.parseSum()
      // A missing parenthesis or number gives NaN, which carries through the arithmetic up to
      // `evaluate`.
      return this.consume(')') ? inner : Number.NaN
    }
    const number = /^\d*\.?\d+/.exec(this.text.slice(this.position))?.[0] ?? ''
    this.position += number.length
    return number ? Number(number) : Number.NaN
  }

  private consume(operators: string): string | undefined {
    const operator = this.text[this.position]
    // At the end of the text, or at another character, the position stays put and the calling loop
    // ends.
    if (!operator || !operators.includes(operator)) return undefined
    this.position++
    return operator
  }
}
