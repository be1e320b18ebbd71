/*
 * Reads an answer's frame strictly by type, and leaves its data to the caller's readData.
 */
import { JsonFields } from './JsonFields'

/** The frame that many answers have in common. */
export interface BaseResponse<T> {
  success: boolean
  message: string
  data?: T
}

export const BaseResponse = {
  fromJson<T>(json: unknown, readData: (data: unknown) => T): BaseResponse<T> {
    const fields = new JsonFields(json)
    // The constructor above has thrown for null and lists, so json is an object here.
    const { data } = json as Record<string, unknown>
    return {
      success: fields.flag('success') ?? false,
      message: fields.text('message') ?? '',
      data: data === undefined || data === null ? undefined : readData(data),
    }
  },
}
