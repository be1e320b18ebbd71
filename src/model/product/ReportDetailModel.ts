/*
 * Describes a report as a title, Markdown text and a list of images, whose width and height are
 * read with `coercedText`, not as numbers.
 */
import { coercedText, type Decoded, listOf, recordOf, text } from '../../core/json/Codec'

export const ReportImageUrl = recordOf({ url: text, title: text, width: coercedText, height: coercedText })
export type ReportImageUrl = Decoded<typeof ReportImageUrl>

/** A report written by the assistant. */
export const ReportDetailModel = recordOf({
  title: text,
  /** Markdown. */
  content: text,
  imgs_url: listOf(ReportImageUrl),
})
export type ReportDetailModel = Decoded<typeof ReportDetailModel>
