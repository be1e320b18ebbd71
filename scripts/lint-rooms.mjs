// Imports go downwards only: a room may use the rooms below it. Features stand beside each other and meet
// through doors: the files that lie directly in a feature's folder, and what rooms.json opens besides.
import { readdirSync, readFileSync, statSync } from 'node:fs'
import { dirname, join, relative, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = resolve(dirname(fileURLToPath(import.meta.url)), '../src')
const { floors, doors } = JSON.parse(readFileSync(new URL('rooms.json', import.meta.url), 'utf8'))
const floorOf = new Map(floors.flatMap((rooms, floor) => rooms.map((room) => [room, floor])))

function* sources(folder) {
  for (const name of readdirSync(folder)) {
    const path = join(folder, name)
    if (statSync(path).isDirectory()) yield* sources(path)
    else if (/\.tsx?$/.test(name)) yield path
  }
}

const faults = []
for (const path of sources(root)) {
  const from = relative(root, path)
  const room = from.includes('/') ? from.split('/')[0] : 'main'
  for (const match of readFileSync(path, 'utf8').matchAll(/(?:from|import)\s*\(?\s*['"](\.[^'"]+)['"]/g)) {
    const target = relative(root, resolve(dirname(path), match[1]))
    const other = target.split('/')[0]
    if (other === room || target.startsWith('..') || room === 'main') continue
    if (!floorOf.has(other)) faults.push(`${from}: no room is called ${other}`)
    else if (floorOf.get(other) < floorOf.get(room))
      faults.push(`${from}: ${room} may not look up into ${target}`)
    else if (floorOf.get(other) === floorOf.get(room)) {
      const isDoor = target.split('/').length === 2 || doors.some((door) => target.startsWith(door))
      if (!isDoor) faults.push(`${from}: ${target} lies inside ${other}; use one of its doors`)
    }
  }
}
for (const fault of faults) console.error(fault)
process.exit(faults.length ? 1 : 0)
