import type { IncomingHttpHeaders } from 'node:http'
import { hostname, networkInterfaces } from 'node:os'
import type { FastifyRequest } from 'fastify'
import { HttpError } from './HttpError'
import { isLoopback } from './requireLocalRequest'

/**
 * Rejects requests with a forged `Host` header, because links in messages and image URLs are built from it. `publicUrl`
 * is allowed in addition to this machine's names.
 */
export const requireKnownHost =
  (publicUrl?: string) =>
  async ({ host, method, headers: { origin = 'null' } }: FastifyRequest): Promise<void> => {
    if (!isKnownHost(host, publicUrl))
      throw new HttpError(
        403,
        `This machine isn’t known as “${host}”. If people reach it there, set ADDRESS.`,
      )
    // Otherwise, `requireLocalRequest` would take all users behind such a proxy for local ones.
    const isHostReplaced = isLocalHost(host) && origin !== 'null' && !isLocalHost(hostOfOrigin(origin))
    if (isHostReplaced && method !== 'GET') {
      throw new HttpError(
        403,
        'The proxy in front of Zorvi has to pass on the Host header. For nginx, add: proxy_set_header Host $http_host;',
      )
    }
  }

/**
 * Prevents cross-site WebSocket hijacking: browsers let any website open a WebSocket to any server. The port may
 * differ, because a dev server can serve the app, and programs other than browsers send no `Origin`.
 */
export const hasAllowedOrigin = ({ host = '', origin }: IncomingHttpHeaders, publicUrl?: string): boolean =>
  isKnownHost(host, publicUrl) && (origin === undefined || isKnownHost(hostOfOrigin(origin), publicUrl))

const hostOfOrigin = (origin: string) => origin.replace(/^https?:\/\//, '')

/** Checks the whole text, because in a URL, "localhost:1@elsewhere" leads to the host "elsewhere". */
const nameOfHost = (host: string) => /^([\w.-]+|\[[\da-f:]+\])(:\d+)?$/.exec(host.toLowerCase())?.[1] ?? ''

const isLocalHost = (host: string) => isLoopback(nameOfHost(host))

export function isKnownHost(host: string, publicUrl?: string): boolean {
  const name = nameOfHost(host)
  return (
    isLoopback(name) ||
    (!!publicUrl && name === new URL(publicUrl).hostname) ||
    localHostnames().includes(name)
  )
}

/** Not cached, because IP addresses change with the network. */
function localHostnames(): string[] {
  const addresses = Object.values(networkInterfaces()).flatMap((list) => list ?? [])
  const ipAddresses = addresses.map(({ family, address }) => (family === 'IPv6' ? `[${address}]` : address))
  const machineName = hostname().toLowerCase()
  return [...ipAddresses, machineName, `${machineName}.local`]
}
