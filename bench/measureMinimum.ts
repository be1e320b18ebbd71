/**
 * Measures several times and returns the lowest value, for short tasks. Other load on the machine can only make a run
 * slower, so the fastest one is the most accurate.
 */
export async function measureMinimum(runs: number, measure: () => Promise<number>): Promise<number> {
  const values: number[] = []
  for (let run = 0; run < runs; run++) values.push(await measure())
  return Math.min(...values)
}
