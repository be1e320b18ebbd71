/**
 * Parses and writes JSON values. `read` is lenient: it skips missing fields and those of the wrong type. `findError`
 * accepts only what was declared. Neither limits the size, so what users write has to go through `sanitizeJson` first.
 */
export interface Codec<T> {
  read(value: unknown): T | undefined
  /** Says what is wrong with a value, and where. Missing if everything that `read` understands is valid. */
  findError?(value: unknown, path: string): string | undefined
  /** Missing if the value is written as it is. */
  write?(value: T): unknown
  isReadOnly?: boolean
  isOmittedWhenMissing?: boolean
  isRequired?: boolean
  /** Name in JSON, if it differs. */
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

const checkedCodec = <T>(expected: string, isValid: (value: unknown) => boolean): Codec<T> => ({
  read: (value) => (isValid(value) ? (value as T) : undefined),
  // The value stays out of the message: it may be a secret.
  findError: (value, path) => (isValid(value) ? undefined : `${path} should be ${expected}`),
})

export const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export const text = checkedCodec<string>('a text', (value) => typeof value === 'string')
export const integer = checkedCodec<number>('a whole number', Number.isSafeInteger)
export const number = checkedCodec<number>('a number', Number.isFinite)
export const flag = checkedCodec<boolean>('true or false', (value) => typeof value === 'boolean')
/** Accepts any date format that the browser can parse. */
export const time: Codec<Date> = {
  read(value) {
    const date = new Date(text.read(value) ?? '')
    return Number.isNaN(date.getTime()) ? undefined : date
  },
  findError: (value, path) => (time.read(value) ? undefined : `${path} should be a time`),
  write: (date) => date.toISOString(),
}
export const object = checkedCodec<Record<string, unknown>>('an object', isObject)
export const anything: Codec<unknown> = { read: (value) => value ?? undefined }

/** Converts any value to text: 42 → "42" */
export const coercedText: Codec<string> = {
  read: (value) =>
    value === undefined || value === null
      ? undefined
      : text.read(typeof value === 'object' ? JSON.stringify(value) : String(value)),
}

export const listOf = <T>(item: Codec<T>): Codec<T[]> => {
  const requiredItem = required(item)
  return {
    read: (value) =>
      Array.isArray(value)
        ? value.map((each) => item.read(each)).filter((each) => each !== undefined)
        : undefined,
    findError: (value, path) =>
      Array.isArray(value)
        ? findFirstResult(value, (each, index) =>
            validationErrorAt(requiredItem, each, () => `${path}[${index}]`),
          )
        : `${path} should be a list`,
    write: (list) => list.map((each) => (item.write ? item.write(each) : each)),
  }
}

/** A JSON object with arbitrary keys, such as ids, and values of one type. */
export const mapOf = <T>(item: Codec<T>): Codec<Record<string, T>> => ({
  read: (value) =>
    isObject(value)
      ? Object.fromEntries(
          Object.entries(value).flatMap(([key, each]) => {
            const decoded = item.read(each)
            return decoded === undefined ? [] : [[key, decoded]]
          }),
        )
      : undefined,
  findError: (value, path) =>
    isObject(value)
      ? findFirstResult(Object.entries(value), ([key, each]) =>
          validationError(required(item), each, `${path}["${key}"]`),
        )
      : `${path} should be an object`,
  write: (map) =>
    Object.fromEntries(Object.entries(map).map(([key, each]) => [key, item.write ? item.write(each) : each])),
})

/** A JSON object with these keys. Written in this order, with null for missing fields. */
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
  findError(value, path) {
    if (!isObject(value)) return `${path || 'It'} should be an object`
    for (const name in shape) {
      const codec = shape[name]!
      const key = codec.key ?? name
      const error = validationErrorAt(codec, value[key], () => (path ? `${path}.${key}` : key))
      if (error) return error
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

/** Base class with the fields of a record, all of them optional. */
export const fieldsOf = <T>(_: Codec<T>): (new () => Partial<T>) => class {} as new () => Partial<T>

/** Only written by the back end, so the app never sends this field. */
export const readOnly = <T>(codec: Codec<T>): Codec<T> => ({ ...codec, isReadOnly: true })

/** Leaves a missing field out of the JSON, where others are written as null. */
export const omitWhenMissing = <T>(codec: Codec<T>): Codec<T> => ({ ...codec, isOmittedWhenMissing: true })

/** Without this field, the whole record is invalid. */
export const required = <T>(codec: Codec<T>): Codec<T> & { isRequired: true } => ({
  ...codec,
  isRequired: true,
})

/** Replaces a missing or invalid field with a default value. */
export const withDefault = <T>(defaultValue: T, codec: Codec<T>): Codec<T> & { isRequired: true } => ({
  ...required(codec),
  read: (value) => codec.read(value) ?? defaultValue,
})

/** Uses another name in JSON. */
export const named = <C extends Codec<unknown>>(key: string, codec: C): C => ({ ...codec, key })

/** Rejects the whole value if any part of it has the wrong type. */
export const strictly = <C extends Codec<unknown>>(codec: C): C => ({
  ...codec,
  read: (value: unknown) => (validationError(codec, value) ? undefined : codec.read(value)),
})

/** Says where and how a value differs from its declaration. Undefined if it's valid. Null counts as missing. */
export function validationError(codec: Codec<unknown>, value: unknown, path = ''): string | undefined {
  if (value === undefined || value === null) {
    return codec.isRequired && codec.read(value) === undefined ? `${path || 'It'} is missing` : undefined
  }
  if (codec.findError) return codec.findError(value, path)
  return codec.read(value) === undefined ? `${path || 'It'} has the wrong type` : undefined
}

/** Builds the path only if there is an error, because lists can have thousands of items. */
const validationErrorAt = (codec: Codec<unknown>, value: unknown, path: () => string): string | undefined =>
  validationError(codec, value) && validationError(codec, value, path())

/** Parses JSON without throwing. Undefined if the text isn't valid JSON. */
export function parseJson(json: string | undefined): unknown {
  try {
    return JSON.parse(json ?? '')
  } catch {
    return undefined
  }
}

/**
 * Parses a JSON object. Undefined for all other texts. Checks the first character, because most texts are just words and
 * failed parsing is slow.
 */
export const parseJsonObject = (json = ''): Record<string, unknown> | undefined =>
  /^\s*\{/.test(json) ? object.read(parseJson(json)) : undefined

function findFirstResult<T, R>(items: T[], find: (item: T, index: number) => R | undefined): R | undefined {
  for (const [index, item] of items.entries()) {
    const result = find(item, index)
    if (result !== undefined) return result
  }
  return undefined
}
