/** How JSON code blocks are shown in a text by the assistant. */
export const jsonBlockLayout = { hidden: 0, slideOutline: 1, toolCall: 2 } as const
