/** Pieces of what requests may hold. */
export const text = { type: 'string', maxLength: 200 } as const
export const email = { type: 'string', maxLength: 320 } as const

/** An object that must have all these fields. */
export const objectOf = <Fields extends object>(properties: Fields) => ({
  type: 'object',
  required: Object.keys(properties),
  properties,
})
