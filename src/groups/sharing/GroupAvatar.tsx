import { scaledLength } from '../../ui/look/scaledLength'
import { resolveLegacyAssetUrl, svgUrl } from '../../ui/pictures/svgUrl'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import styles from './GroupAvatar.module.css'

interface Props {
  avatars: readonly string[]
  size: number
}

/** A group's avatar: its own image, or a collage of up to four members' avatars. */
export function GroupAvatar({ avatars, size }: Props) {
  const visibleAvatars = avatars.slice(0, 4)
  if (visibleAvatars.length < 2)
    return <AvatarImage avatar={visibleAvatars[0]} size={size} fallback="ic_default_group_avatar" />
  return (
    <span className={styles.collage} style={{ width: scaledLength(size), height: scaledLength(size) }}>
      {visibleAvatars.map((avatar, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two avatars may be the same
        <AvatarImage key={index} avatar={avatar} size={(size - 6) / 2} fallback="ic_default_user_avatar" />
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
  const url = resolveLegacyAssetUrl(avatar) || svgUrl(fallback)
  const fallbackImage = <img className={styles.tile} src={svgUrl(fallback)} alt="" />
  // Built-in images don't have to be loaded through the file cache.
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
      // Without a key, the previous group's avatar would stay visible while this one loads.
      key={url}
      url={url}
      width={size}
      height={size}
      radius={4}
      errorView={fallbackImage}
    />
  )
}
