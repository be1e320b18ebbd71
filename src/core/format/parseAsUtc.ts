export const hasTimeZone = (time: string): boolean => /(Z|[+-]\d\d:?\d\d)$/i.test(time)

/**
 * Parses a time from the back end that should look the same to all users. Without a time zone, the time counts as UTC.
 * Format the result in UTC, too. Undefined if the text isn't a time.
 */
export function parseAsUtc(text: string): Date | undefined {
  const time = new Date(hasTimeZone(text) ? text : `${text}Z`)
  return Number.isNaN(time.getTime()) ? undefined : time
}
