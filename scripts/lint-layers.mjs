// Imports go downwards only: a room may use the rooms below it. Those that stand beside each other meet through doors:
// the files that lie directly in a room's folder. `routes` alone names what lies above it, as each of its pages loads its
// code when it is opened. And no file may need itself in a circle; types, and what `import()` loads when it is wanted,
// are no part of one. Nor may two files differ in case only: on most developers' disks the one imports itself then.
import { readdirSync, readFileSync, statSync } from 'node:fs'
import { basename, dirname, join, relative, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = resolve(dirname(fileURLToPath(import.meta.url)), '..')
const { layers: floors } = JSON.parse(readFileSync(new URL('layers.json', import.meta.url), 'utf8'))
const floorOf = new Map(floors.flatMap((rooms, floor) => rooms.map((room) => [room, floor])))

function* sources(folder) {
  for (const name of readdirSync(folder)) {
    const path = join(folder, name)
    if (statSync(path).isDirectory()) yield* sources(path)
    else if (/\.tsx?$/.test(name)) yield path
  }
}

const faults = []
/** What each file imports at once, by its path. */
const imports = new Map()
for (const path of [...sources(join(root, 'src')), ...sources(join(root, 'backend'))]) {
  const needed = []
  for (const [, type, kind, name] of readFileSync(path, 'utf8').matchAll(
    /(import type [^'"]*)?(from|import\s*\(?)\s*['"](\.[^'"]+)['"]/g,
  )) {
    const target = resolve(dirname(path), name)
    const isNeeded = !type && !kind.includes('(')
    if (isNeeded) needed.push(target)
    const from = relative(join(root, 'src'), path)
    if (!from.startsWith('..') && (isNeeded || !from.startsWith('routes/'))) checkRoom(from, target)
  }
  imports.set(path, needed)
}

function checkRoom(from, path) {
  const target = relative(join(root, 'src'), path)
  const room = from.includes('/') ? from.split('/')[0] : 'main'
  const other = target.split('/')[0]
  if (other === room || target.startsWith('..') || room === 'main') return
  if (!floorOf.has(other)) faults.push(`${from}: no room is called ${other}`)
  else if (floorOf.get(other) < floorOf.get(room))
    faults.push(`${from}: ${room} may not look up into ${target}`)
  else if (floorOf.get(other) === floorOf.get(room) && target.split('/').length > 2)
    faults.push(`${from}: ${target} lies inside ${other}; use one of its doors`)
}

const spelt = new Map()
for (const path of ['src', 'backend', 'e2e', 'bench', 'scripts'].flatMap((room) => [
  ...sources(join(root, room)),
])) {
  // As an import names it.
  const name = join(dirname(path), basename(path).replace(/\.tsx?$/, ''))
  const other = spelt.get(name.toLowerCase())
  if (other) faults.push(`${relative(root, other)} and ${relative(root, path)} are one file on some disks`)
  spelt.set(name.toLowerCase(), path)
}

const done = new Set()
function findCircles(path, above = []) {
  const start = above.indexOf(path)
  if (start >= 0) {
    const circle = [...above.slice(start), path].map((file) => relative(root, file))
    faults.push(`A circle of imports: ${circle.join(' → ')}`)
  }
  if (start >= 0 || done.has(path)) return
  done.add(path)
  for (const name of imports.get(path)) {
    const file = [name, `${name}.ts`, `${name}.tsx`].find((candidate) => imports.has(candidate))
    if (file) findCircles(file, [...above, path])
  }
}
for (const path of imports.keys()) findCircles(path)

for (const fault of faults) console.error(fault)
process.exit(faults.length ? 1 : 0)
