/**
 * For times that the back end writes and everybody sees alike: shown in UTC, it is what stands in the text, or its UTC
 * where the text names a zone. Undefined when it is no time.
 */
export function timeAsWritten(text: string): Date | undefined {
  const isZoned = /(Z|[+-]\d\d:?\d\d)$/i.test(text)
  const time = new Date(isZoned ? text : `${text}Z`)
  return Number.isNaN(time.getTime()) ? undefined : time
}
