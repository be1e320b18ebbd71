import type { IncomingHttpHeaders } from 'node:http'
import { hostname, networkInterfaces } from 'node:os'
import type { FastifyRequest } from 'fastify'
import { Refusal } from './Refusal'
import { isLoopback } from './requireLocalRequest'

/**
 * Links and pictures carry the name by which the back end was asked, and everybody follows them: nobody is to make one
 * up. `address` is where people reach it besides.
 */
export const requireKnownHost =
  (address?: string) =>
  async ({ host }: FastifyRequest): Promise<void> => {
    if (isKnownHost(host, address)) return
    throw new Refusal(403, `This machine isn’t known as “${host}”. If people reach it there, set ADDRESS.`)
  }

/**
 * Whether one of the app's own pages asks, or a program, which names no page. A browser lets every page open a line to
 * anywhere, and the app may be served at another port than the back end.
 */
export const hasAllowedOrigin = ({ host = '', origin }: IncomingHttpHeaders, address?: string): boolean =>
  isKnownHost(host, address) &&
  (origin === undefined || isKnownHost(origin.replace(/^https?:\/\//, ''), address))

function isKnownHost(host: string, address?: string): boolean {
  // "localhost:1@elsewhere" leads elsewhere.
  const name = /^([\w.-]+|\[[\da-f:]+\])(:\d+)?$/.exec(host.toLowerCase())?.[1] ?? ''
  return (
    isLoopback(name) || (!!address && name === new URL(address).hostname) || localHostnames().includes(name)
  )
}

/** They change with the network. */
function localHostnames(): string[] {
  const addresses = Object.values(networkInterfaces()).flatMap((each) => each ?? [])
  const numbers = addresses.map(({ family, address }) => (family === 'IPv6' ? `[${address}]` : address))
  const own = hostname().toLowerCase()
  return [...numbers, own, `${own}.local`]
}
