import { Refusal } from './Refusal'

/** For what stands in for somebody's mailbox or phone: it answers this machine only. */
export function onlyHere(ip: string): void {
  if (!/^(::1|(::ffff:)?127\..*)$/.test(ip)) throw new Refusal(403, 'Only for the machine that this runs on.')
}
