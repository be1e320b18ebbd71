/*
 * Shows the pages of invited friends that an `InvitationHistoryLogic` holds, and passes pulls to
 * refresh and requests for more rows back to it. The logic's `list`, `isLoading` and `footer`
 * decide what appears: a spinner, rows under column titles, an empty notice, or just the footer
 * after a failure. Both loading callbacks belong to a list that isn't rendered while `isLoading`
 * is true, so the first `refreshInvitationList` call has to come from outside the dialog.
 */
import { observer } from 'mobx-react-lite'
import { parseAsUtc } from '../../core/format/parseAsUtc'
import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { S } from '../../l10n/S'
import type { InvitationModel } from '../../model/referral/referralEndpoints'
import { DialogPage } from '../../ui/dialogs/DialogPage'
import { scaledLength } from '../../ui/look/scaledLength'
import { EmptyWidget } from '../../ui/widgets/lists/EmptyWidget'
import { RefreshableList } from '../../ui/widgets/lists/RefreshableList'
import { Spinner } from '../../ui/widgets/Spinner'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './InvitationHistoryDialog.module.css'
import type { InvitationHistoryLogic } from './InvitationHistoryLogic'

/**
 * The component is passed through a function because the constant is initialized further down;
 * naming it directly here would throw while the module loads.
 */
export const invitationHistoryDialog = page<{ logic: InvitationHistoryLogic }>(
  '/InvitationHistoryDialog',
  () => InvitationHistoryDialog,
  { kind: 'dialog' },
)

/** In design units, like `footerHeight` and `emptyListHeight`. */
const rowHeight = 49
/**
 * Added once below the rows, so that the footer's text has room inside the computed height.
 */
const footerHeight = 60
/**
 * Also applies while the first page is loading or has failed, as there are no rows then either.
 */
const emptyListHeight = 260

/** Lists the friends who joined with the user's code, and the credits earned with each. */
const InvitationHistoryDialog = observer(function InvitationHistoryDialog({
  logic,
}: {
  logic: InvitationHistoryLogic
}) {
  // Reading these fields during rendering is what makes `observer` render again when a response
  // changes them.
  const { list, isLoading, footer } = logic
  // Stays true during a refresh, and after one that fails, because the logic replaces `list` only
  // when a page arrives.
  const hasRows = list.length > 0
  /** The first page failed to load. */
  const isListMissing = !hasRows && footer !== 'idle'
  // Ten rows give 49 * 10 + 60 = 550 units, and no rows give 260.
  const listHeight = hasRows ? rowHeight * list.length + footerHeight : emptyListHeight
  // `onLoadMore` is left out for a list that loaded but is empty, so nothing more is requested.
  // After a failed first page it is present, and serves as the retry.
  return (
    <DialogPage>
      <section className={styles.dialog}>
        <header className={styles.title}>
          <h2>{S.current.invitationHistory}</h2>
          <button type="button" aria-label={S.current.close} onClick={() => navigator.pop()}>
            <SvgIcon name="icon_dialog_close" size={20} />
          </button>
        </header>
        {hasRows && (
          <p className={`${styles.row} ${styles.columns}`}>
            <span>{S.current.recipient}</span>
            <span>{S.current.acceptedAt}</span>
            <span>{S.current.level}</span>
            <span>{S.current.credits}</span>
          </p>
        )}
        <div className={styles.list} style={{ height: scaledLength(listHeight) }}>
          {isLoading ? (
            <p className={styles.loading}>
              <Spinner size={36} />
              {S.current.loading}
            </p>
          ) : (
            <RefreshableList
              onRefresh={() => logic.refreshInvitationList()}
              footerState={footer}
              endText={S.current.noMoreData}
              {...((hasRows || isListMissing) && { onLoadMore: () => void logic.loadMoreInvitationList() })}
            >
              {hasRows && (
                <ul>
                  {list.map((invitation) => (
                    <Row key={invitation.id} invitation={invitation} />
                  ))}
                </ul>
              )}
              {!hasRows && !isListMissing && (
                <EmptyWidget
                  image="invitation_nodata"
                  imageWidth={150}
                  topPadding={16}
                  text={S.current.noInvitations}
                />
              )}
            </RefreshableList>
          )}
        </div>
      </section>
    </DialogPage>
  )
})

/**
 * The `time` element keeps the raw timestamp for machines, while its visible text falls back to
 * that same string if it can't be parsed.
 */
function Row({ invitation }: { invitation: InvitationModel }) {
  return (
    <li className={styles.row}>
      <span>{invitation.invitee_auth_info}</span>
      <time dateTime={invitation.created_at}>{formattedDate(invitation.created_at)}</time>
      <span>L{invitation.layer}</span>
      <strong>+{invitation.credits_gifted}</strong>
    </li>
  )
}

/** "Mar 5, 2025": in UTC if the time has a time zone, otherwise as written. */
export const formattedDate = (time: string): string =>
  parseAsUtc(time)?.toLocaleDateString('en-US', { dateStyle: 'medium', timeZone: 'UTC' }) ?? time
