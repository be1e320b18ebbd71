/** Types of requests to the assistant and of their results. */
export const SearchType = {
  /** Requests from the composer. */
  tools: 0,
  search: 1,
  deepResearch: 2,
  aiSlides: 3,
  aiDesign: 4,
  research: 6,
  aiSheet: 7,
} as const
