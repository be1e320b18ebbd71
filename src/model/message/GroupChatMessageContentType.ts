/** `inputType` of messages whose text is a transcript of speech. */
export const speechInputType = 1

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
