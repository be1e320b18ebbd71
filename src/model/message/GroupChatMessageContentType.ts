/** `inputType` of messages that were spoken in a call. Dictated messages have none. */
export const callSpeechInputType = 1

export const GroupChatMessageContentType = {
  text: 1,
  file: 2,
  textAndFile: 3,
  richText: 4,
  shareNews: 5,
  shareReport: 6,
  shareSlides: 7,
  shareTemplate: 8,
  welcomeToZorvi: 9,
} as const
