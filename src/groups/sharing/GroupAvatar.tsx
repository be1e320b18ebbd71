import { units } from '../../ui/look/units'
import { picture, pictureOrUrl } from '../../ui/pictures/picture'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import styles from './GroupAvatar.module.css'

interface Props {
  avatars: readonly string[]
  size: number
}

/** The picture that stands for a group: its own, or those of up to four members. */
export function GroupAvatar({ avatars, size }: Props) {
  const shown = avatars.slice(0, 4)
  if (shown.length < 2) return <Tile address={shown[0]} size={size} standIn="ic_default_group_avatar" />
  return (
    <span className={styles.collage} style={{ width: units(size), height: units(size) }}>
      {shown.map((address, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two may be alike
        <Tile key={index} address={address} size={(size - 6) / 2} standIn="ic_default_user_avatar" />
      ))}
    </span>
  )
}

interface TileProps {
  address: string | undefined
  size: number
  standIn: 'ic_default_group_avatar' | 'ic_default_user_avatar'
}

function Tile({ address = '', size, standIn }: TileProps) {
  const url = pictureOrUrl(address) || picture(standIn)
  const drawing = <img className={styles.tile} src={picture(standIn)} alt="" />
  // The app's own drawings are here already.
  if (url.startsWith('/pictures/')) {
    return (
      <img className={styles.tile} src={url} alt="" style={{ width: units(size), height: units(size) }} />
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
