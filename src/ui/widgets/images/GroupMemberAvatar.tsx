/*
 * Shows a member's avatar, with a built-in picture as the fallback if it can't be loaded.
 */
import { omitDefaultAvatar } from '../../../core/environment/omitDefaultAvatar'
import { svgUrl } from '../../pictures/svgUrl'
import { NetworkImage } from './NetworkImage'

interface Props {
  avatarUrl: string
  width: number
  height: number
  radius: number
  /** Selects the fallback image. */
  isAssistant?: boolean
}

export function GroupMemberAvatar({ avatarUrl, isAssistant = false, ...dimensions }: Props) {
  const fallbackUrl = svgUrl(isAssistant ? 'ic_group_zovri_avatar' : 'ic_default_user_avatar')
  const fallback = <img src={fallbackUrl} alt="" draggable={false} />
  // For an empty URL, NetworkImage uses the error view as its placeholder too, so the fallback
  // shows at once.
  return <NetworkImage url={omitDefaultAvatar(avatarUrl)} errorView={fallback} {...dimensions} />
}
