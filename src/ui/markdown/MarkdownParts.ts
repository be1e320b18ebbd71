import { type ComponentType, createContext } from 'react'
import { CodeBlock } from './CodeBlock'

export interface MarkdownPicture {
  url: string
  /** Says what is to be seen. */
  text: string
  caption?: string | undefined
}

/** What a page shows in a way of its own. Without `Pictures` a picture is a link. */
export interface MarkdownParts {
  Code: ComponentType<{ code: string; language: string }>
  /** Those that follow each other with nothing between them. */
  Pictures?: ComponentType<{ pictures: readonly MarkdownPicture[] }>
}

export const MarkdownParts = createContext<MarkdownParts>({ Code: CodeBlock })
