/** The assistant's number in every voice channel, and those of the service that writes along. */
export const assistantRtcId = 1
export const transcriberRtcIds: readonly number[] = [2, 3]
