const secretKeyPattern =
  /password|token|secret|authorization|_key$|encrypted_data|verification_code|e_?mail|phone/i

/** Returns a copy for the console, with credentials and contact details masked. */
export function maskSecrets(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(maskSecrets)
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(
    Object.entries(value).map(([key, inner]) => [
      key,
      secretKeyPattern.test(key) && inner ? '•••' : maskSecrets(inner),
    ]),
  )
}
