import type { AssistantReply } from '../AssistantReply'

const paymentPattern =
  /([\p{L}][\p{L}’'-]*)(?: has| have)?(?: paid| spent|:|=)?\s*[€$£]?(\d+(?:[.,]\d{1,2})?)/giu

/** "Ana 120, Ben 70": who gives how much to whom, so that all have paid the same. */
function calculateDebts(text: string): string | undefined {
  const paid = new Map<string, number>()
  for (const [, name, amount] of text.matchAll(paymentPattern)) {
    paid.set(name!, (paid.get(name!) ?? 0) + Number(amount!.replace(',', '.')))
  }
  if (paid.size < 2) return undefined
  const total = [...paid.values()].reduce((sum, amount) => sum + amount, 0)
  const share = total / paid.size
  const inMoney = (amount: number) => amount.toFixed(2).replace('.00', '')
  const balances = [...paid].map(([name, amount]) => ({ name, left: amount - share }))
  const lines: string[] = []
  for (const debtor of balances.filter(({ left }) => left < 0)) {
    for (const creditor of balances.filter(({ left }) => left > 0)) {
      const amount = Math.min(-debtor.left, creditor.left)
      if (amount < 0.005) continue
      lines.push(`- **${debtor.name}** pays **${creditor.name}** ${inMoney(amount)}`)
      debtor.left += amount
      creditor.left -= amount
    }
  }
  const result = lines.length > 0 ? lines.join('\n') : 'Nobody owes anybody anything. 🎉'
  return `That’s ${inMoney(total)} in total, so ${inMoney(share)} each:\n\n${result}`
}

export function splitCosts(question: string): AssistantReply {
  const text = calculateDebts(question)
  if (text) return { text }
  return {
    text: 'The fairest way to **split the costs**: everybody pays for things as they come up, and you settle up once at the end. Tell me who paid what, like *“Ana 120, Ben 70, Chloe 50”*, and I’ll do the math.',
    expectedReplies: [{ pattern: /\d/, respond: splitCosts }],
  }
}
