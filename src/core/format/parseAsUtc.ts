export const hasTimeZone = (time: string): boolean => /(Z|[+-]\d\d:?\d\d)$/i.test(time)

/**
 * For times from the back end that look the same to all users: a time without a time zone counts as UTC. Format the
 * result in UTC. Undefined if the text isn't a time.
 */
export function parseAsUtc(text: string): Date | undefined {
  const time = new Date(hasTimeZone(text) ? text : `${text}Z`)
  return Number.isNaN(time.getTime()) ? undefined : time
}
