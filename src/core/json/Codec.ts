/**
 * Reads and writes a value in a message. Anybody may have written the message: what is missing, of another type or
 * beyond all measure reads as undefined, and the rest of the message is shown all the same.
 */
export interface Codec<T> {
  read(value: unknown): T | undefined
  /** Missing where the value is written as it is. */
  write?(value: T): unknown
  isReadOnly?: boolean
}

export type Decoded<C> = C extends Codec<infer T> ? T : never

type Shape = Record<string, Codec<unknown>>
type RecordOf<S extends Shape> = { [Key in keyof S]?: Decoded<S[Key]> }

const longestText = 200_000
const mostItems = 500

const only = <T>(isWanted: (value: unknown) => boolean): Codec<T> => ({
  read: (value) => (isWanted(value) ? (value as T) : undefined),
})

export const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export const text: Codec<string> = {
  read: (value) => (typeof value === 'string' ? value.slice(0, longestText) : undefined),
}
export const integer = only<number>(Number.isSafeInteger)
export const real = only<number>(Number.isFinite)
export const flag = only<boolean>((value) => typeof value === 'boolean')
export const object = only<Record<string, unknown>>(isObject)
export const anything: Codec<unknown> = { read: (value) => value ?? undefined }

/** Any value: 42 reads as "42". */
export const anyAsText: Codec<string> = {
  read: (value) =>
    value === undefined || value === null
      ? undefined
      : text.read(typeof value === 'object' ? JSON.stringify(value) : String(value)),
}

export const listOf = <T>(item: Codec<T>): Codec<T[]> => ({
  read: (value) =>
    Array.isArray(value)
      ? value
          .slice(0, mostItems)
          .map((each) => item.read(each))
          .filter((each) => each !== undefined)
      : undefined,
  write: (list) => list.map((each) => (item.write ? item.write(each) : each)),
})

/** A JSON object with these keys, written in this order with null for what is missing. */
export const recordOf = <S extends Shape>(shape: S): Codec<RecordOf<S>> & { keys: (keyof S & string)[] } => ({
  keys: Object.keys(shape),
  read(value) {
    if (!isObject(value)) return undefined
    const record: Record<string, unknown> = {}
    for (const key in shape) {
      const field = shape[key]!.read(value[key])
      if (field !== undefined) record[key] = field
    }
    return record as RecordOf<S>
  },
  write(record) {
    const json: Record<string, unknown> = {}
    for (const key in shape) {
      const { write, isReadOnly } = shape[key]!
      const field = record[key]
      if (!isReadOnly) json[key] = field === undefined ? null : write ? write(field) : field
    }
    return json
  },
})

/** Only the back end writes it; a message that is sent leaves it out. */
export const readOnly = <T>(codec: Codec<T>): Codec<T> => ({ ...codec, isReadOnly: true })

/** The JSON object in a text; undefined when there is none. */
export function objectIn(json: string | undefined): Record<string, unknown> | undefined {
  try {
    return object.read(JSON.parse(json ?? ''))
  } catch {
    return undefined
  }
}
