/** Kinds of requests to the assistant, and of what it makes. */
export const SearchType = {
  /** What the composer asks for. */
  tools: 0,
  search: 1,
  deepResearch: 2,
  aiSlides: 3,
  aiDesign: 4,
  research: 6,
  aiSheet: 7,
} as const
