import { scaledLength } from '../../ui/look/scaledLength'
import { resolveAssetUrl, svgUrl } from '../../ui/pictures/svgUrl'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import styles from './GroupAvatar.module.css'

interface Props {
  avatars: readonly string[]
  size: number
}

/** The picture that stands for a group: its own, or those of up to four members. */
export function GroupAvatar({ avatars, size }: Props) {
  const shown = avatars.slice(0, 4)
  if (shown.length < 2)
    return <AvatarImage avatar={shown[0]} size={size} fallback="ic_default_group_avatar" />
  return (
    <span className={styles.collage} style={{ width: scaledLength(size), height: scaledLength(size) }}>
      {shown.map((address, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two may be alike
        <AvatarImage key={index} avatar={address} size={(size - 6) / 2} fallback="ic_default_user_avatar" />
      ))}
    </span>
  )
}

interface AvatarImageProps {
  avatar: string | undefined
  size: number
  fallback: 'ic_default_group_avatar' | 'ic_default_user_avatar'
}

function AvatarImage({ avatar = '', size, fallback }: AvatarImageProps) {
  const url = resolveAssetUrl(avatar) || svgUrl(fallback)
  const drawing = <img className={styles.tile} src={svgUrl(fallback)} alt="" />
  // The app's own drawings are here already.
  if (url.startsWith('/pictures/')) {
    return (
      <img
        className={styles.tile}
        src={url}
        alt=""
        style={{ width: scaledLength(size), height: scaledLength(size) }}
      />
    )
  }
  return (
    <NetworkImage
      // Another group's picture is no stand-in.
      key={url}
      url={url}
      width={size}
      height={size}
      radius={4}
      errorView={drawing}
    />
  )
}
