export const hasTimeZone = (time: string): boolean => /(Z|[+-]\d\d:?\d\d)$/i.test(time)

/**
 * For times that the back end writes and everybody sees alike: shown in UTC, it is what stands in the text, or its UTC
 * where the text names a zone. Undefined when it is no time.
 */
export function parseAsUtc(text: string): Date | undefined {
  const time = new Date(hasTimeZone(text) ? text : `${text}Z`)
  return Number.isNaN(time.getTime()) ? undefined : time
}
