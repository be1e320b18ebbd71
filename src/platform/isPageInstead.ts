/**
 * Whether a web page came in place of what was asked for: a network that wants a sign-in first answers everything with
 * its own. What is no success is a refusal, page or not.
 */
export const isPageInstead = ({ ok, headers }: Response): boolean =>
  ok && /^text\/html/i.test(headers.get('Content-Type') ?? '')
