import { customAvatarUrl } from '../../../core/environment/customAvatarUrl'
import { svgUrl } from '../../pictures/svgUrl'
import { NetworkImage } from './NetworkImage'

interface Props {
  avatarUrl: string
  width: number
  height: number
  radius: number
  /** Decides which drawing stands in for a picture that isn't there. */
  isAssistant?: boolean
}

/** The picture of a person or of the assistant. */
export function GroupMemberAvatar({ avatarUrl, isAssistant = false, ...place }: Props) {
  const drawing = svgUrl(isAssistant ? 'ic_group_zovri_avatar' : 'ic_default_user_avatar')
  const standIn = <img src={drawing} alt="" draggable={false} />
  return <NetworkImage url={customAvatarUrl(avatarUrl)} errorView={standIn} {...place} />
}
