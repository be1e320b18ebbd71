export const medianOf = (values: readonly number[]): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!

/**
 * The median of each value that `measure` returns. Values to be compared should come from the same run, so that other
 * load on the machine affects them equally.
 */
export async function measureMedians<Values extends [number, ...number[]]>(
  runs: number,
  measure: () => Promise<Values>,
): Promise<Values> {
  const results: Values[] = []
  for (let run = 0; run < runs; run++) results.push(await measure())
  return results[0]!.map((_, index) => medianOf(results.map((values) => values[index]!))) as Values
}

export const measureMedian = async (runs: number, measure: () => Promise<number>): Promise<number> =>
  (await measureMedians(runs, async () => [await measure()]))[0]
