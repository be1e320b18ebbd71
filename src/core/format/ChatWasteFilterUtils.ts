const handoverMarkers = ['hando', 'ff_to', '_slides', '_design', '_research', '()']

export const ChatWasteFilterUtils = {
  /** The text holds a piece of a call by which one part of the assistant hands over to another. */
  isFilter: (text: string): boolean => handoverMarkers.some((mark) => text.includes(mark)),
}
