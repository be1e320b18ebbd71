import { hostname, networkInterfaces } from 'node:os'
import type { FastifyRequest } from 'fastify'
import { isLoopback } from './onlyHere'
import { Refusal } from './Refusal'

/**
 * Links and pictures carry the name by which the back end was asked, and everybody follows them: nobody is to make one
 * up. `address` is where people reach it besides.
 */
export const atOwnName =
  (address?: string) =>
  async ({ host }: FastifyRequest): Promise<void> => {
    // "localhost:1@elsewhere" leads elsewhere.
    const name = /^([\w.-]+|\[[\da-f:]+\])(:\d+)?$/.exec(host.toLowerCase())?.[1] ?? ''
    const isOwn = isLoopback(name) || (address && name === new URL(address).hostname)
    if (isOwn || namesHere().includes(name)) return
    throw new Refusal(403, `Nobody knows this machine as “${host}”. Set ADDRESS if people reach it there.`)
  }

/** They change with the network. */
function namesHere(): string[] {
  const addresses = Object.values(networkInterfaces()).flatMap((each) => each ?? [])
  const numbers = addresses.map(({ family, address }) => (family === 'IPv6' ? `[${address}]` : address))
  const own = hostname().toLowerCase()
  return [...numbers, own, `${own}.local`]
}
