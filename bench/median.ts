/** The middle of several runs: one disturbed run moves it little. */
export async function median(runs: number, measure: () => Promise<number>): Promise<number> {
  const values: number[] = []
  for (let run = 0; run < runs; run++) values.push(await measure())
  return values.sort((a, b) => a - b)[Math.floor(runs / 2)]!
}

/** Takes turns, so that whatever else the machine does disturbs both alike. */
export async function medians(
  runs: number,
  [one, other]: [() => Promise<number>, () => Promise<number>],
): Promise<[number, number]> {
  const others: number[] = []
  const first = await median(runs, async () => {
    others.push(await other())
    return one()
  })
  return [first, await median(runs, async () => others.pop()!)]
}
