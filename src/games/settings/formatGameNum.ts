/** As "999", "1.5k" or "2.5m". */
export function formatGameNum(count: number): string {
  if (count < 1000) return String(count)
  // 1500 gives "1.5k", and 999_999 already gives "1.0m".
  return count < 999_999 ? `${(count / 1000).toFixed(1)}k` : `${(count / 1_000_000).toFixed(1)}m`
}
