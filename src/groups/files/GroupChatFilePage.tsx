/*
 * Lists the files of a group and opens the tapped one in a viewer that suits its kind. The list
 * comes from the observable group inside `logic`, so the page renders again once `getGroupFiles`
 * has filled it in. Tapping a row hands the file to `openGroupFile`, which chooses the viewer by
 * kind first and by the extension in the URL second.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { FileKind, type GroupChatFile } from '../../model/group/GroupChatFile'
import { reportPage, slideDeckPage } from '../../routes/pages'
import { openPdfOrSaveFile } from '../../ui/media/openPdfOrSaveFile'
import { MediaPreviewDialog } from '../../ui/media/preview/MediaPreviewDialog'
import { openUrl } from '../../ui/media/web/openUrl'
import { AsyncContent } from '../../ui/widgets/AsyncContent'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { EmptyWidget } from '../../ui/widgets/lists/EmptyWidget'
import { VirtualList } from '../../ui/widgets/lists/VirtualList'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { ListItemText } from '../../ui/widgets/text/ListItemText'
import type { GroupChatSetLogic } from '../settings/GroupChatSetLogic'
import { FileIcon, getFileKind } from './FileIcon'
import styles from './GroupChatFilePage.module.css'

/** Everything that the assistant has created in the group. */
export const GroupChatFilePage = observer(function GroupChatFilePage({
  logic,
}: {
  logic: GroupChatSetLogic
}) {
  // Undefined means not loaded yet, whereas an empty list is a loaded result and leads to
  // `EmptyWidget`.
  const { files } = logic.group
  return (
    <div className={styles.page}>
      <ComAppBar title={S.current.groupFiles} />
      <AsyncContent isLoaded={files !== undefined} load={() => logic.getGroupFiles()}>
        {files?.length ? (
          <div className={styles.files}>
            <VirtualList items={files} getKey={({ id }) => id} rowHeight={64}>
              {(file) => (
                <TapHigh className={styles.file} onTap={() => openGroupFile(file)}>
                  <FileIcon file={file} size={32} />
                  <p>
                    <ListItemText title={file.title} detail={formatDate(file.created_at)} />
                  </p>
                </TapHigh>
              )}
            </VirtualList>
          </div>
        ) : (
          <EmptyWidget image="file_empty" imageWidth={130} text={S.current.noMoreFiles} topPadding={100} />
        )}
      </AsyncContent>
    </div>
  )
})

/**
 * The order of the branches matters: a report whose URL ends in `.pdf` still opens as a report,
 * because the extension counts only for kinds not handled before. The extension includes its dot
 * and must end the URL or stand before `?` or `#`. For a URL ending in `plan.xlsx?v=2` it is
 * `.xlsx`, so the title `plan` becomes the file name `plan.xlsx`. Without a match it is undefined,
 * and the URL opens as a web page.
 */
function openGroupFile(file: GroupChatFile): void {
  const { artifact_url: url = '', title, object_id } = file
  // Without a URL there is nothing to open, so the tap has no effect.
  if (!url) return
  const kind = getFileKind(file)
  const isMedia = kind === FileKind.image || kind === FileKind.imageFile || kind === FileKind.video
  // Markdown files and spreadsheets usually link to a web page that shows them.
  const [extension] = /\.(pdf|csv|xlsx?)(?=$|[?#])/i.exec(url) ?? []
  if (kind === FileKind.slides) {
    void slideDeckPage.open({ link_url: url, title, conversation_id: object_id })
  } else if (kind === FileKind.report) {
    const product = { link_url: url, title, cover: file.cover, conversation_id: object_id }
    void reportPage.open({ message: { payload: undefined }, product })
  } else if (isMedia) {
    const type = kind === FileKind.video ? 'video' : 'image'
    const item = { url, type, cover: file.cover ?? '', thumbnail: '', size: 0, isTemplate: false } as const
    void MediaPreviewDialog.show({ mediaItems: [item] })
  } else if (extension) void openPdfOrSaveFile(url, title.endsWith(extension) ? title : title + extension)
  else openUrl({ url, title })
}

function formatDate(time: string): string {
  const date = new Date(time)
  // An unreadable time gives an empty text; formatting it would show "Invalid Date" to the user.
  if (Number.isNaN(date.getTime())) return ''
  // `h23` counts hours from 00 to 23, so seven minutes past midnight reads 00:07 in every
  // language.
  return date.toLocaleString(S.language, {
    month: 'short',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
    hourCycle: 'h23',
  })
}
