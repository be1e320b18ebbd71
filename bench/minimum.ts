/** For short tasks: whatever else the machine does adds to a run, and never takes away. */
export async function minimum(runs: number, measure: () => Promise<number>): Promise<number> {
  const values: number[] = []
  for (let run = 0; run < runs; run++) values.push(await measure())
  return Math.min(...values)
}
