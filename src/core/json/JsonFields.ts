/**
 * The fields of a decoded JSON object. Missing and null both read as undefined; a value of another type than asked
 * for throws, so that no half-read record is handed on.
 */
export class JsonFields {
  private readonly fields: Readonly<Record<string, unknown>>

  constructor(json: unknown) {
    if (typeof json !== 'object' || json === null || Array.isArray(json)) {
      throw new TypeError(`Expected a JSON object, got ${JSON.stringify(json)?.slice(0, 40)}`)
    }
    this.fields = json as Record<string, unknown>
  }

  text(key: string): string | undefined {
    return this.read(key, 'text', (value) => typeof value === 'string')
  }

  flag(key: string): boolean | undefined {
    return this.read(key, 'true or false', (value) => typeof value === 'boolean')
  }

  integer(key: string): number | undefined {
    return this.read(key, 'an integer', Number.isInteger)
  }

  number(key: string): number | undefined {
    return this.read(key, 'a number', (value) => typeof value === 'number')
  }

  object(key: string): Record<string, unknown> | undefined {
    return this.read(key, 'an object', (value) => typeof value === 'object' && !Array.isArray(value))
  }

  list(key: string): unknown[] | undefined {
    return this.read(key, 'a list', Array.isArray)
  }

  /** Takes any value: 42 reads as "42". */
  anyAsText(key: string): string | undefined {
    const value = this.fields[key]
    if (value === undefined || value === null) return undefined
    return typeof value === 'object' ? JSON.stringify(value) : String(value)
  }

  private read<T>(key: string, wanted: string, isWanted: (value: unknown) => boolean): T | undefined {
    const value = this.fields[key]
    if (value === undefined || value === null) return undefined
    // The value stays out of the message: it may be a secret.
    if (!isWanted(value)) throw new TypeError(`"${key}" should be ${wanted}, but is a ${typeof value}`)
    return value as T
  }
}
