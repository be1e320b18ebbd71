/** One disturbed value among several moves it little. */
export const medianOf = (values: readonly number[]): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!

/**
 * The middles of all that each of several runs measures. What is compared belongs into the same run, so that whatever
 * else the machine does disturbs both alike.
 */
export async function medians<Values extends [number, ...number[]]>(
  runs: number,
  measure: () => Promise<Values>,
): Promise<Values> {
  const values: Values[] = []
  for (let run = 0; run < runs; run++) values.push(await measure())
  return values[0]!.map((_, at) => medianOf(values.map((value) => value[at]!))) as Values
}

export const median = async (runs: number, measure: () => Promise<number>): Promise<number> =>
  (await medians(runs, async () => [await measure()]))[0]
