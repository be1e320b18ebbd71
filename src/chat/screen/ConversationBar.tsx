import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import type { ConversationScreen } from './ConversationScreen'

/** Who the conversation is with, and what else there is to do with the group. */
export const ConversationBar = observer(function ConversationBar({ screen }: { screen: ConversationScreen }) {
  const { groupName, memberCount, zorvi } = screen
  const isCounted = memberCount > 1 && !zorvi
  return (
    <ComAppBar
      title={isCounted ? `${groupName} (${memberCount})` : groupName}
      titleFontWeight={400}
      titleSpacing={16}
      exceedMaxLinesReplaceTitle={`${S.current.groupchat}(${memberCount})`}
      isZorvi={zorvi}
    />
  )
})
