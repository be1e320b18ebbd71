/*
 * Shows a file as a video thumbnail, a picture or an icon, depending on its kind and on which URLs
 * it has. The kind selects a style from a table, and the style yields one fallback element, which
 * is returned alone if there is nothing to preview and otherwise handed to the preview widget as
 * its placeholder and error view. `getFileKind` is also what the file page uses to decide what a
 * tap does, so a change to it affects both.
 */
import type { ReactNode } from 'react'
import { FileKind, type GroupChatFile } from '../../model/group/GroupChatFile'
import { scaledLength } from '../../ui/look/scaledLength'
import { VideoThumbnailWidget } from '../../ui/media/video/VideoThumbnailWidget'
import type { SvgName } from '../../ui/pictures/SvgName'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './FileIcon.module.css'

interface FileKindStyle {
  icon: SvgName
  label: string
  color: string
}

/**
 * Keyed by the number in `icon_type`. A number without an entry gets `unknownFileStyle`.
 */
const fileKindStyles: Record<number, FileKindStyle> = {
  [FileKind.pdf]: { icon: 'icon_pdf', label: 'PDF', color: '#e53935' },
  [FileKind.report]: { icon: 'groupChat_icon_report', label: 'REPORT', color: '#43a047' },
  [FileKind.spreadsheet]: { icon: 'icon_xlsx', label: 'XLSX', color: '#43a047' },
  [FileKind.slides]: { icon: 'icon_slides', label: 'PPT', color: '#ff7043' },
  [FileKind.webPage]: { icon: 'icon_html', label: 'HTML', color: '#43a047' },
  [FileKind.markdown]: { icon: 'icon_md', label: 'MD', color: '#5c6bc0' },
  [FileKind.video]: { icon: 'icon_video', label: 'VIDEO', color: '#5c6bc0' },
  [FileKind.image]: { icon: 'icon_png', label: 'IMAGE', color: '#039be5' },
  [FileKind.imageFile]: { icon: 'icon_image', label: 'FILE', color: '#78909c' },
}
const unknownFileStyle: FileKindStyle = { icon: 'icon_unknown', label: 'FILE', color: '#78909c' }

/**
 * A file without a type counts as a web page, while an unknown number is passed on unchanged.
 */
export const getFileKind = ({ icon_type = FileKind.webPage }: GroupChatFile): number => icon_type

interface Props {
  file: GroupChatFile
  size: number
  /** Files without a preview image show a page labeled with the file type instead of the type's icon. */
  showLabel?: boolean
}

/** A preview image of a file, or an icon for its type. */
export function FileIcon({ file, size, showLabel = false }: Props) {
  const kind = getFileKind(file)
  const kindStyle = fileKindStyles[kind] ?? unknownFileStyle
  const fallback: ReactNode = showLabel ? (
    <LabeledFileIcon {...kindStyle} />
  ) : (
    <SvgIcon name={kindStyle.icon} size={size} />
  )
  const radius = showLabel ? 8 : 4
  // The defaults let a missing URL and an empty one fail the same checks below.
  const { artifact_url: url = '', cover = '' } = file
  // A video without a URL goes on to the code below, where its cover can still stand for it.
  if (kind === FileKind.video && url) {
    return (
      <span className={styles.icon} style={{ borderRadius: scaledLength(radius) }}>
        <VideoThumbnailWidget
          url={url}
          width={size}
          height={size}
          maxWidth={320}
          maxHeight={320}
          placeholder={fallback}
          errorWidget={fallback}
        />
      </span>
    )
  }
  // For `FileKind.image` the file itself is the picture. The other kinds need a cover: a PDF with
  // a URL but no cover ends up with the fallback.
  const imageUrl = kind === FileKind.image ? url : cover
  if (!imageUrl) return fallback
  return (
    <NetworkImage
      url={imageUrl}
      width={size}
      height={size}
      radius={radius}
      placeholder={fallback}
      errorView={fallback}
    />
  )
}

/** A sheet of paper with a folded corner. */
const LabeledFileIcon = ({ label, color }: FileKindStyle) => (
  <svg className={styles.sheet} viewBox="0 0 40 40" aria-hidden>
    <path d="M4 0H30L40 10V36Q40 40 36 40H4Q0 40 0 36V4Q0 0 4 0Z" fill="#fff" />
    <path d="M30 0V10H40Z" fill="#e0e0e0" />
    <path d="M0 31.2H40V36Q40 40 36 40H4Q0 40 0 36Z" fill={color} />
    <text x="20" y="20" fill={color}>
      {label}
    </text>
  </svg>
)
