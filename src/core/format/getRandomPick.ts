/** Picks `count` random items, or all of them if there are fewer. */
export function getRandomPick<Item>(items: readonly Item[], count: number): Item[] {
  const remaining = [...items]
  const picked: Item[] = []
  while (picked.length < count && remaining.length > 0) {
    picked.push(...remaining.splice(Math.floor(Math.random() * remaining.length), 1))
  }
  return picked
}
