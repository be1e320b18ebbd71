import type { ApiReply } from '../ApiProvider'

/** No answer came, or that of a gateway that gave up: nobody knows what has become of the request. */
export const mayBeDone = ({ status = 500 }: Pick<ApiReply, 'status'>): boolean => status >= 500
