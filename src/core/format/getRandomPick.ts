/** So many of the items, or all there are, in any order. */
export function getRandomPick<Item>(items: readonly Item[], count: number): Item[] {
  const rest = [...items]
  const picked: Item[] = []
  while (picked.length < count && rest.length > 0) {
    picked.push(...rest.splice(Math.floor(Math.random() * rest.length), 1))
  }
  return picked
}
