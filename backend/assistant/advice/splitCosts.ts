/*
 * Settles shared costs from the names and amounts in a message. Payments are added up by name and
 * compared with an equal share, then debtors pay creditors in turn. With fewer than two names, the
 * answer shows the expected format and waits for a reply with two amounts.
 */
import type { AssistantReply } from '../AssistantReply'

const paymentPattern =
  /([\p{L}][\p{L}’'-]*)(?: has| have)?(?: paid| spent|:|=)?\s*[€$£]?([1-9]\d{0,2}(?:[.,]\d{3})+(?!\d)|\d+)([.,]\d+)?/giu

/** Parses "Ana 120, Ben 70", and calculates who pays whom how much, so that all have paid the same. */
function calculateDebts(text: string): string | undefined {
  const paid = new Map<string, number>()
  for (const [, name, whole, cents = ''] of text.matchAll(paymentPattern)) {
    // “1,200.50” is read as 1200.5 and “12,50” as 12.5, since a separator before exactly three
    // digits groups thousands.
    const amount = Number(whole!.replace(/[.,]/g, '') + cents.replace(',', '.'))
    paid.set(name!, (paid.get(name!) ?? 0) + amount)
  }
  if (paid.size < 2) return undefined
  const total = [...paid.values()].reduce((sum, amount) => sum + amount, 0)
  const share = total / paid.size
  const formatAmount = (amount: number) => amount.toFixed(2).replace('.00', '')
  const balances = [...paid].map(([name, amount]) => ({ name, balance: amount - share }))
  const lines: string[] = []
  // For “Ana 120, Ben 70, Chloe 50” the share is 80, so Ben pays Ana 10 and Chloe pays her 30.
  for (const debtor of balances.filter(({ balance }) => balance < 0)) {
    for (const creditor of balances.filter(({ balance }) => balance > 0)) {
      const amount = Math.min(-debtor.balance, creditor.balance)
      // Leaves out remainders of floating-point division, which would be printed as 0.
      if (amount < 0.005) continue
      lines.push(`- **${debtor.name}** pays **${creditor.name}** ${formatAmount(amount)}`)
      debtor.balance += amount
      creditor.balance -= amount
    }
  }
  const result = lines.length > 0 ? lines.join('\n') : 'Nobody owes anybody anything. 🎉'
  return `That’s ${formatAmount(total)} in total, so ${formatAmount(share)} each:\n\n${result}`
}

export function splitCosts(question: string): AssistantReply {
  const text = calculateDebts(question)
  if (text) return { text }
  return {
    text: 'The fairest way to **split the costs**: everybody pays for things as they come up, and you settle up once at the end. Tell me who paid what, like *“Ana 120, Ben 70, Chloe 50”*, and I’ll do the math.',
    expectedReplies: [{ pattern: /^\P{L}*\p{L}\D*\d\P{L}*\p{L}\D*\d/u, respond: splitCosts }],
  }
}
