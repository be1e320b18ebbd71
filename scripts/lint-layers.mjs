// Checks imports, as described under "Layers" in ARCHITECTURE.md:
// - A module in `src` may import from the layers below it. From another module in its own layer, it may only import
//   files directly in that module's folder.
// - `routes` may also lazy-load pages from the layers above it, and import their types.
// - Import cycles aren't allowed. Types and lazy imports don't count.
// - File names must differ in more than case. On disks that ignore case, one of the files would import itself.
import { readdirSync, readFileSync, statSync } from 'node:fs'
import { basename, dirname, join, relative, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = resolve(dirname(fileURLToPath(import.meta.url)), '..')
/** From top to bottom. */
const { layers } = JSON.parse(readFileSync(new URL('layers.json', import.meta.url), 'utf8'))
const layerOf = new Map(layers.flatMap((modules, layer) => modules.map((module) => [module, layer])))

function* listSourceFiles(folder) {
  for (const name of readdirSync(folder)) {
    const path = join(folder, name)
    if (statSync(path).isDirectory()) yield* listSourceFiles(path)
    else if (/\.tsx?$/.test(name)) yield path
  }
}

const errors = []
/** Static imports of each file, without types. */
const staticImports = new Map()
for (const path of [...listSourceFiles(join(root, 'src')), ...listSourceFiles(join(root, 'backend'))]) {
  const targets = []
  for (const [, type, keyword, specifier] of readFileSync(path, 'utf8').matchAll(
    /(import type [^'"]*)?(from|import\s*\(?)\s*['"](\.[^'"]+)['"]/g,
  )) {
    const target = resolve(dirname(path), specifier)
    const isStatic = !type && !keyword.includes('(')
    if (isStatic) targets.push(target)
    const importer = relative(join(root, 'src'), path)
    const isInSrc = !importer.startsWith('..')
    const mayImportFromAbove = importer.startsWith('routes/') && !isStatic
    if (isInSrc && !mayImportFromAbove) checkLayer(importer, target)
  }
  staticImports.set(path, targets)
}

function checkLayer(importer, targetPath) {
  const target = relative(join(root, 'src'), targetPath)
  const module = importer.includes('/') ? importer.split('/')[0] : 'main'
  const targetModule = target.split('/')[0]
  if (targetModule === module || target.startsWith('..') || module === 'main') return
  const [layer, targetLayer] = [layerOf.get(module), layerOf.get(targetModule)]
  const isInSubfolder = target.split('/').length > 2
  if (targetLayer === undefined) errors.push(`${importer}: scripts/layers.json doesn't list ${targetModule}`)
  else if (targetLayer < layer)
    errors.push(`${importer}: ${module} may not import from a layer above it: ${target}`)
  else if (targetLayer === layer && isInSubfolder)
    errors.push(
      `${importer}: ${target} is internal to ${targetModule}. Import a file directly in its folder.`,
    )
}

const pathByLowerCaseName = new Map()
for (const path of ['src', 'backend', 'e2e', 'bench', 'scripts'].flatMap((folder) => [
  ...listSourceFiles(join(root, folder)),
])) {
  // Imports have no extension.
  const name = join(dirname(path), basename(path).replace(/\.tsx?$/, ''))
  const other = pathByLowerCaseName.get(name.toLowerCase())
  if (other)
    errors.push(`${relative(root, other)} and ${relative(root, path)} clash on disks that ignore case`)
  pathByLowerCaseName.set(name.toLowerCase(), path)
}

const visited = new Set()
function findCycles(path, importers = []) {
  const start = importers.indexOf(path)
  const isCycle = start >= 0
  if (isCycle) {
    const cycle = [...importers.slice(start), path].map((file) => relative(root, file))
    errors.push(`Import cycle: ${cycle.join(' → ')}`)
  }
  if (isCycle || visited.has(path)) return
  visited.add(path)
  for (const target of staticImports.get(path)) {
    const file = [target, `${target}.ts`, `${target}.tsx`].find((candidate) => staticImports.has(candidate))
    if (file) findCycles(file, [...importers, path])
  }
}
for (const path of staticImports.keys()) findCycles(path)

for (const error of errors) console.error(error)
process.exit(errors.length ? 1 : 0)
