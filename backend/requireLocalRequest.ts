import type { FastifyRequest } from 'fastify'
import { HttpError } from './HttpError'

const loopbackAddress = /^(::1|(::ffff:)?127\..*)$/
const loopbackName = /^(localhost|[\w.-]+\.localhost|127(\.\d+){3}|\[?::1\]?)$/

export const isLoopback = (hostname: string): boolean => loopbackName.test(hostname)

/**
 * For development endpoints such as the fake mailbox. Checking the IP address isn't enough: proxies and tunnels forward
 * requests from other machines, and with DNS rebinding, any website can reach this one under its own host name.
 */
export function requireLocalRequest({ ip, hostname, headers }: FastifyRequest): void {
  const isForwarded = headers.forwarded !== undefined || headers['x-forwarded-for'] !== undefined
  if (loopbackAddress.test(ip) && isLoopback(hostname) && !isForwarded) return
  throw new HttpError(403, 'This only works on the machine that runs the back end.')
}
