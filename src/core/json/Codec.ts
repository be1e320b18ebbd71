/**
 * Reads and writes a value that came from elsewhere. There are two ways to read. `read` takes what it can: what is
 * missing or of another type is undefined, and the rest stands. `faultIn` takes nothing but what was declared.
 * Neither shortens anything: what people write goes through `withinMeasure` first.
 */
export interface Codec<T> {
  read(value: unknown): T | undefined
  /** What is wrong with a value that is there, and where. Missing where whatever `read` understands is right. */
  findFault?(value: unknown, place: string): string | undefined
  /** Missing where the value is written as it is. */
  write?(value: T): unknown
  isReadOnly?: boolean
  isOmittedWhenMissing?: boolean
  isRequired?: boolean
  /** Its name in JSON, where the record has another. */
  key?: string
}

export type Decoded<C> = C extends Codec<infer T> ? T : never

export type Shape = Record<string, Codec<unknown>>
type RequiredKeys<S extends Shape> = {
  [Key in keyof S]: S[Key] extends { isRequired: true } ? Key : never
}[keyof S]
type RecordOf<S extends Shape> = { [Key in RequiredKeys<S>]: Decoded<S[Key]> } & {
  [Key in Exclude<keyof S, RequiredKeys<S>>]?: Decoded<S[Key]>
}

const checkedCodec = <T>(wanted: string, isWanted: (value: unknown) => boolean): Codec<T> => ({
  read: (value) => (isWanted(value) ? (value as T) : undefined),
  // The value stays out of the message: it may be a secret.
  findFault: (value, place) => (isWanted(value) ? undefined : `${place} should be ${wanted}`),
})

export const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export const text = checkedCodec<string>('a text', (value) => typeof value === 'string')
export const integer = checkedCodec<number>('a whole number', Number.isSafeInteger)
export const real = checkedCodec<number>('a number', Number.isFinite)
export const flag = checkedCodec<boolean>('true or false', (value) => typeof value === 'boolean')
/** A moment in any form that the browser understands. */
export const time: Codec<Date> = {
  read(value) {
    const moment = new Date(text.read(value) ?? '')
    return Number.isNaN(moment.getTime()) ? undefined : moment
  },
  findFault: (value, place) => (time.read(value) ? undefined : `${place} should be a time`),
  write: (moment) => moment.toISOString(),
}
export const object = checkedCodec<Record<string, unknown>>('an object', isObject)
export const anything: Codec<unknown> = { read: (value) => value ?? undefined }

/** Any value: 42 reads as "42". */
export const coercedText: Codec<string> = {
  read: (value) =>
    value === undefined || value === null
      ? undefined
      : text.read(typeof value === 'object' ? JSON.stringify(value) : String(value)),
}

export const listOf = <T>(item: Codec<T>): Codec<T[]> => {
  const present = required(item)
  return {
    read: (value) =>
      Array.isArray(value)
        ? value.map((each) => item.read(each)).filter((each) => each !== undefined)
        : undefined,
    findFault: (value, place) =>
      Array.isArray(value)
        ? findFirstResult(value, (each, index) =>
            validationErrorAt(present, each, () => `${place}[${index}]`),
          )
        : `${place} should be a list`,
    write: (list) => list.map((each) => (item.write ? item.write(each) : each)),
  }
}

/** A JSON object whose keys are ids or the like, each with such a value. */
export const mapOf = <T>(item: Codec<T>): Codec<Record<string, T>> => ({
  read: (value) =>
    isObject(value)
      ? Object.fromEntries(
          Object.entries(value).flatMap(([key, each]) => {
            const read = item.read(each)
            return read === undefined ? [] : [[key, read]]
          }),
        )
      : undefined,
  findFault: (value, place) =>
    isObject(value)
      ? findFirstResult(Object.entries(value), ([key, each]) =>
          validationError(required(item), each, `${place}["${key}"]`),
        )
      : `${place} should be an object`,
  write: (map) =>
    Object.fromEntries(Object.entries(map).map(([key, each]) => [key, item.write ? item.write(each) : each])),
})

/** A JSON object with these keys, written in this order with null for what is missing. */
export const recordOf = <S extends Shape>(shape: S): Codec<RecordOf<S>> & { keys: (keyof S & string)[] } => ({
  keys: Object.keys(shape),
  read(value) {
    if (!isObject(value)) return undefined
    const record: Record<string, unknown> = {}
    for (const name in shape) {
      const codec = shape[name]!
      const field = codec.read(value[codec.key ?? name])
      if (field !== undefined) record[name] = field
      else if (codec.isRequired) return undefined
    }
    return record as RecordOf<S>
  },
  findFault(value, place) {
    if (!isObject(value)) return `${place || 'It'} should be an object`
    for (const name in shape) {
      const codec = shape[name]!
      const key = codec.key ?? name
      const fault = validationErrorAt(codec, value[key], () => (place ? `${place}.${key}` : key))
      if (fault) return fault
    }
    return undefined
  },
  write(record) {
    const json: Record<string, unknown> = {}
    for (const name in shape) {
      const { write, isReadOnly, isOmittedWhenMissing, key = name } = shape[name]!
      const field = (record as Record<string, unknown>)[name]
      if (isReadOnly || (isOmittedWhenMissing && field === undefined)) continue
      json[key] = field === undefined ? null : write ? write(field) : field
    }
    return json
  },
})

/** The base of a class that has the fields of a record, each of which may be missing. */
export const fieldsOf = <T>(_: Codec<T>): (new () => Partial<T>) => class {} as new () => Partial<T>

/** Only the back end writes it; a message that is sent leaves it out. */
export const readOnly = <T>(codec: Codec<T>): Codec<T> => ({ ...codec, isReadOnly: true })

/** Left out of a record that hasn't got it, where others are null. */
export const omitWhenMissing = <T>(codec: Codec<T>): Codec<T> => ({ ...codec, isOmittedWhenMissing: true })

/** A record without it is none. */
export const required = <T>(codec: Codec<T>): Codec<T> & { isRequired: true } => ({
  ...codec,
  isRequired: true,
})

/** A record without it has this in its place. */
export const withDefault = <T>(missing: T, codec: Codec<T>): Codec<T> & { isRequired: true } => ({
  ...required(codec),
  read: (value) => codec.read(value) ?? missing,
})

/** Goes by another name in JSON. */
export const named = <C extends Codec<unknown>>(key: string, codec: C): C => ({ ...codec, key })

/** One value of a wrong type, and nothing of it is read. */
export const strictly = <C extends Codec<unknown>>(codec: C): C => ({
  ...codec,
  read: (value: unknown) => (validationError(codec, value) ? undefined : codec.read(value)),
})

/** Where and how a value differs from what was declared; undefined when it doesn't. Null is as good as missing. */
export function validationError(codec: Codec<unknown>, value: unknown, place = ''): string | undefined {
  if (value === undefined || value === null) {
    return codec.isRequired && codec.read(value) === undefined ? `${place || 'It'} is missing` : undefined
  }
  if (codec.findFault) return codec.findFault(value, place)
  return codec.read(value) === undefined ? `${place || 'It'} has the wrong type` : undefined
}

/** The place is only put into words where something is wrong: a list may have thousands of values. */
const validationErrorAt = (codec: Codec<unknown>, value: unknown, place: () => string): string | undefined =>
  validationError(codec, value) && validationError(codec, value, place())

/** What a text holds as JSON; undefined when it is none. */
export function parseJson(json: string | undefined): unknown {
  try {
    return JSON.parse(json ?? '')
  } catch {
    return undefined
  }
}

/** The JSON object in a text; undefined when there is none. Most texts are just words: an attempt at them takes long. */
export const parseJsonObject = (json = ''): Record<string, unknown> | undefined =>
  /^\s*\{/.test(json) ? object.read(parseJson(json)) : undefined

function findFirstResult<T, R>(items: T[], find: (item: T, index: number) => R | undefined): R | undefined {
  for (const [index, item] of items.entries()) {
    const found = find(item, index)
    if (found !== undefined) return found
  }
  return undefined
}
