const handoverMarkers = ['hando', 'ff_to', '_slides', '_design', '_research', '()']

export const ChatWasteFilterUtils = {
  /**
   * True if the text contains part of a function call with which one of the assistant's agents hands over to another.
   */
  isFilter: (text: string): boolean => handoverMarkers.some((marker) => text.includes(marker)),
}
