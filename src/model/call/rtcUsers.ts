/** Fixed ids of the assistant and the transcription service in all voice channels. */
export const assistantRtcId = 1
export const transcriberRtcIds: readonly number[] = [2, 3]
