import { decodeHtmlEntities } from '../../core/format/decodeHtmlEntities'
import type { ImageItem } from '../../ui/widgets/images/ImageItem'

/** Returns the images in a Markdown text. */
export const parseMarkdownImages = (markdown: string): ImageItem[] =>
  [...markdown.matchAll(/!\[([^\]]*)\]\(([^)]+)\)/g)].map(([, title, url]) => ({
    title: title!,
    url: decodeHtmlEntities(url!),
  }))
