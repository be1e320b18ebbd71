// Writes the names of all drawings in public/pictures as a type: `npm run pictures`, after adding one.
import { readdirSync, writeFileSync } from 'node:fs'

const pictures = new URL('../public/pictures/', import.meta.url)
const type = new URL('../src/ui/pictures/PictureName.ts', import.meta.url)

export function pictureNames(): string {
  const names = readdirSync(pictures)
    .filter((file) => file.endsWith('.svg'))
    .map((file) => `  | '${file.slice(0, -'.svg'.length)}'`)
    .sort()
  return `// Written by scripts/pictures.ts from public/pictures; do not edit.\nexport type PictureName =\n${names.join('\n')}\n`
}

if (process.argv[1]?.endsWith('pictures.ts')) writeFileSync(type, pictureNames())
