import { type ComponentType, createContext } from 'react'
import { CodeBlock } from './CodeBlock'

export interface MarkdownImage {
  url: string
  altText: string
  caption?: string | undefined
}

/** Components that a page can replace. Without `Images`, images are shown as links. */
export interface MarkdownComponents {
  Code: ComponentType<{ code: string; language: string }>
  /** Gets all images that follow each other without text in between. */
  Images?: ComponentType<{ images: readonly MarkdownImage[] }>
}

export const MarkdownComponents = createContext<MarkdownComponents>({ Code: CodeBlock })
