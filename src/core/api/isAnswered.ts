import type { ApiReply } from '../ApiProvider'

/** False when nobody knows what has been done: no answer came, or that of a gateway that gave up. */
export const isAnswered = ({ status = 500 }: Pick<ApiReply, 'status'>): boolean => status < 500
