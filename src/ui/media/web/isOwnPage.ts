/** A page of the product, which may act for the user. What people have uploaded lies at the same origin and may not. */
export function isOwnPage(address: string): boolean {
  const { origin, pathname } = new URL(address)
  return origin === location.origin && !pathname.startsWith('/files/')
}
