// Generates src/l10n/Messages.ts from the English texts. Run `npm run l10n` after adding a text.
import { readFileSync, writeFileSync } from 'node:fs'

const folder = new URL('../src/l10n/', import.meta.url)
const english: Record<string, string> = JSON.parse(readFileSync(new URL('messages/en.json', folder), 'utf8'))

export function generateMessagesType(): string {
  const lines = Object.entries(english).map(([key, text]) => {
    const parameterCount = Math.max(0, ...[...text.matchAll(/\{(\d)\}/g)].map((match) => Number(match[1])))
    const parameters = Array.from(
      { length: parameterCount },
      (_, index) => `a${index + 1}: string | number`,
    ).join(', ')
    const comment = text.replaceAll('*/', '* /').replaceAll('\n', ' ')
    return `  /** ${comment} */\n  readonly ${key}: ${parameterCount ? `(${parameters}) => string` : 'string'}`
  })
  return `// Written by scripts/l10n.ts from messages/en.json; do not edit.\nexport interface Messages {\n${lines.join('\n')}\n}\n`
}

if (process.argv[1]?.endsWith('l10n.ts'))
  writeFileSync(new URL('Messages.ts', folder), generateMessagesType())
