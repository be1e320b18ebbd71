import { type ComponentType, createContext } from 'react'
import { CodeBlock } from './CodeBlock'

export interface MarkdownImage {
  url: string
  /** Says what is to be seen. */
  altText: string
  caption?: string | undefined
}

/** What a page shows in a way of its own. Without `Pictures` a picture is a link. */
export interface MarkdownComponents {
  Code: ComponentType<{ code: string; language: string }>
  /** Those that follow each other with nothing between them. */
  Pictures?: ComponentType<{ pictures: readonly MarkdownImage[] }>
}

export const MarkdownComponents = createContext<MarkdownComponents>({ Code: CodeBlock })
