import { withCharacters } from '../../core/format/withCharacters'
import type { ImageItem } from '../../ui/widgets/images/ImageItem'

/** The pictures of a Markdown text. */
export const imagesIn = (markdown: string): ImageItem[] =>
  [...markdown.matchAll(/!\[([^\]]*)\]\(([^)]+)\)/g)].map(([, title, url]) => ({
    title: title!,
    url: withCharacters(url!),
  }))
