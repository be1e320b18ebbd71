/*
 * Offers the ways to share one message and switches between two states. With no group selected it
 * lists apps and actions; as soon as a recent group is selected, the send panel takes their place.
 * The controller is shared with the child components and with the page of all groups, so selection
 * and sent state carry over between them.
 */
import { observer } from 'mobx-react-lite'
import { showCopiedSuccessToast, showInfoToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { UrlParameterUtil } from '../../model/link/UrlParameterUtil'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { messageTitleOrText } from '../../model/message/messageSummary'
import { clipboard } from '../../platform/clipboard/clipboard'
import { browserShare } from '../../platform/share/browserShare'
import { vibration } from '../../platform/vibration/vibration'
import { invitePeoplePage } from '../../routes/pages'
import { BottomSheet } from '../../ui/dialogs/BottomSheet'
import {
  defaultThirdShareOptions,
  ShareActionListWidget,
  ShareOptionData,
} from '../../ui/widgets/ShareActionListWidget'
import { forwardToGroupsPage } from '../pages'
import { MostSharedGroups } from './MostSharedGroups'
import { SendPanel } from './SendPanel'
import type { ShareController } from './ShareController'

/** Shares a message with recent groups, any other group, a new group, or other apps. */
export const ShareSheet = observer(function ShareSheet({ controller }: { controller: ShareController }) {
  const { message, isCard, recentForwards, selectedGroups } = controller
  const url = getShareUrl(message)
  // Wraps an action into a tap handler and runs nothing by itself. The sheet closes as soon as
  // `act` returns, without waiting for promises it has started, so a toast after copying can
  // appear when the sheet is already gone.
  const closeAfter = (act: () => void) => () => {
    vibration.vibrate(40)
    // Runs before closing, because sharing and clipboard access require a user gesture.
    act()
    navigator.pop()
  }
  const sendToNewGroup = async () => {
    vibration.vibrate(40)
    // Has to be read before the invite page opens on top, because this is the entry to remove
    // after sending.
    const sheet = navigator.top!
    const group = await invitePeoplePage.open({})
    // Without a new group, or if sending to it fails, the sheet stays open for another choice.
    if (!group || !(await controller.sendToGroup(group))) return
    navigator.remove(sheet)
    showInfoToast(S.current.sent)
  }
  const copyLink = async () => {
    if (url && (await clipboard.write(url))) showCopiedSuccessToast(S.current.copied)
  }
  const shareMore = () => {
    controller.trackShare('other')
    // Spreading an undefined payload adds nothing, so a message without one is shared by title
    // alone. Otherwise the link gets the user's ID added.
    const shared = {
      title: messageTitleOrText(message),
      ...(message.payload && { url: UrlParameterUtil.addUserIdParameter(url) }),
    }
    void browserShare.openShareSheet(shared)
  }
  // Copying is offered only if there is a URL. Sharing through the system is limited to cards, in
  // browsers that can share links; `location.href` merely serves as a sample URL for that check.
  const options: ShareOptionData[] = [
    {
      icon: 'tazuri',
      label: S.current.sendToTazuri,
      // The page takes this sheet's place, so going back from it doesn't return here.
      onTap: () => {
        vibration.vibrate(40)
        controller.trackShare('chat')
        void forwardToGroupsPage.openReplacingTop({ controller })
      },
    },
    { icon: 'new_group', label: S.current.newChat, onTap: () => void sendToNewGroup() },
    ...(url ? [ShareOptionData.copyLink(closeAfter(() => void copyLink()))] : []),
    ...(isCard && browserShare.canShare({ url: location.href })
      ? [{ icon: 'share_more', label: S.current.shareMore, onTap: closeAfter(shareMore) } as const]
      : []),
  ]
  return (
    <BottomSheet>
      <h2 hidden>{S.current.share}</h2>
      {recentForwards.length > 0 && <MostSharedGroups controller={controller} />}
      {selectedGroups.length > 0 ? (
        <SendPanel controller={controller} />
      ) : (
        <ShareActionListWidget
          apps={defaultThirdShareOptions}
          options={options}
          onTap={({ app }) => {
            // Options without an app are skipped here. `closeAfter` returns a handler, hence the
            // second pair of parentheses that calls it at once, still within the user's tap.
            if (app)
              closeAfter(() => browserShare.shareToApp(app, { text: messageTitleOrText(message), url }))()
          }}
        />
      )}
    </BottomSheet>
  )
})

/** A URL for people who don't have the app. */
function getShareUrl({ body, payload }: GroupChatMessageModel): string {
  // An explicit share URL wins over the body's own. An empty one counts as absent, and '' as the
  // result means there is nothing to link to, which hides the copy option.
  if (payload?.shareUrl) return payload.shareUrl
  switch (body.kind) {
    case 'image':
    case 'video':
      return body.url
    case 'report':
    case 'slides':
      return body.product.link_url ?? ''
    case 'template':
      return body.media.uri ?? ''
    default:
      return ''
  }
}
