import type { FastifyRequest } from 'fastify'
import { Refusal } from './Refusal'

const loopbackAddress = /^(::1|(::ffff:)?127\..*)$/
const loopbackName = /^(localhost|[\w.-]+\.localhost|127(\.\d+){3}|\[?::1\]?)$/

/** A name that leads every machine to itself. */
export const isLoopback = (name: string): boolean => loopbackName.test(name)

/**
 * For what stands in for somebody's mailbox or phone: it answers this machine only. A proxy or a tunnel here passes on
 * what others ask, and pages elsewhere can give this address a name of their own: so the name counts as well.
 */
export function requireLocalRequest({ ip, hostname, headers }: FastifyRequest): void {
  const isPassedOn = headers.forwarded !== undefined || headers['x-forwarded-for'] !== undefined
  if (loopbackAddress.test(ip) && isLoopback(hostname) && !isPassedOn) return
  throw new Refusal(403, 'This only works on the machine that runs the back end.')
}
