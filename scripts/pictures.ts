// Generates a type with the names of all illustrations in public/pictures. Run `npm run pictures` after adding one.
import { readdirSync, writeFileSync } from 'node:fs'

const imageFolder = new URL('../public/pictures/', import.meta.url)
const outputFile = new URL('../src/ui/pictures/SvgName.ts', import.meta.url)

export function generateSvgNameType(): string {
  const names = readdirSync(imageFolder)
    .filter((file) => file.endsWith('.svg'))
    .map((file) => `  | '${file.slice(0, -'.svg'.length)}'`)
    .sort()
  return `// Written by scripts/pictures.ts from public/pictures; do not edit.\nexport type SvgName =\n${names.join('\n')}\n`
}

if (process.argv[1]?.endsWith('pictures.ts')) writeFileSync(outputFile, generateSvgNameType())
