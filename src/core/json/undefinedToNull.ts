/** JSON omits undefined fields, but the back end and older app versions expect null. */
export function undefinedToNull<T extends object>(
  fields: T,
): { [K in keyof T]: Exclude<T[K], undefined> | null } {
  return Object.fromEntries(Object.entries(fields).map(([key, value]) => [key, value ?? null])) as never
}
