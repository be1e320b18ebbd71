import { chosenAvatar } from '../../../core/environment/chosenAvatar'
import { picture } from '../../pictures/picture'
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
  const drawing = picture(isAssistant ? 'ic_group_zovri_avatar' : 'ic_default_user_avatar')
  const standIn = <img src={drawing} alt="" draggable={false} />
  return <NetworkImage url={chosenAvatar(avatarUrl)} errorView={standIn} {...place} />
}
