/*
 * Shows an attachment as a card with an icon, its name and its extension. The name comes from the
 * message or else from the URL, and both the icon and the label are derived from it. Without a
 * URL, the card can't be tapped and has no download icon.
 */
import { safeDecodeUriComponent } from '../../../core/format/safeDecodeUriComponent'
import { S } from '../../../l10n/S'
import type { GroupChatAttachmentsModel } from '../../../model/message/GroupChatAttachmentsModel'
import { openPdfOrSaveFile } from '../../../ui/media/openPdfOrSaveFile'
import type { SvgName } from '../../../ui/pictures/SvgName'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import styles from './FileCard.module.css'

/**
 * The keys are in lower case, so an extension must be lowercased before the lookup.
 */
const icons: Record<string, SvgName | undefined> = {
  pdf: 'icon_pdf',
  doc: 'icon_docx',
  docx: 'icon_docx',
  txt: 'icon_txt',
  md: 'icon_md',
  html: 'icon_html',
  xls: 'icon_xlsx',
  xlsx: 'icon_xlsx',
  csv: 'icon_xlsx',
  ppt: 'icon_slides',
  pptx: 'icon_slides',
  zip: 'icon_zip',
  rar: 'icon_zip',
  '7z': 'icon_zip',
  mp4: 'icon_video',
  mov: 'icon_video',
  webm: 'icon_video',
}

/** A file with an icon for its type. Tapping it opens or saves the file. */
export function FileCard({ file }: { file: GroupChatAttachmentsModel }) {
  const { attachment_url: url = '', file_name: fileName } = file
  const name = (typeof fileName === 'string' && fileName) || fileNameFromUrl(url)
  // Takes one to five word characters after the last dot: "Plan.PDF" gives "PDF", looked up as
  // 'pdf', while "a.numbers" gives no extension and so the unknown icon.
  const extension = /\.(\w{1,5})$/.exec(name)?.[1] ?? ''
  return (
    <TapHigh className={styles.card} onTap={url ? () => void openPdfOrSaveFile(url, name) : undefined}>
      <SvgIcon name={icons[extension.toLowerCase()] ?? 'icon_unknown'} size={28} />
      <p>
        <b dir="auto">{name}</b>
        {extension.toUpperCase()}
      </p>
      {url && <SvgIcon name="ic_file_down" size={20} color="#cb53ba" />}
    </TapHigh>
  )
}

/** Returns the last part of the URL's path, or "File" if there is none. */
export function fileNameFromUrl(url: string): string {
  const name = URL.canParse(url) && new URL(url).pathname.split('/').at(-1)
  return name ? safeDecodeUriComponent(name) : S.current.file
}
