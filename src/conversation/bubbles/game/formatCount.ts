/** As "999", "1k" or "1.2k". */
export const formatCount = (count: number): string =>
  count < 1000 ? String(count) : `${(count / 1000).toFixed(1).replace('.0', '')}k`
