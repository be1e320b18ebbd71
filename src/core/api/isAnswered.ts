import type { ApiReply } from '../ApiProvider'

/**
 * False when nobody knows what has been done, as no answer came, or that of a gateway that gave up; and when the back end
 * is too busy to say (429). It is to be asked again then, and only then: a refusal is an answer.
 */
export const isAnswered = ({ status = 500 }: Pick<ApiReply, 'status'>): boolean =>
  status < 500 && status !== 429
