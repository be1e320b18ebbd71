import { resolveAssetUrl, svgUrl } from '../../../ui/pictures/svgUrl'
import { GradientBorderContainer } from '../../../ui/widgets/boxes/GradientBorderContainer'
import { BorderAvatar, type BorderType } from '../../../ui/widgets/images/BorderAvatar'
import { NetworkImage } from '../../../ui/widgets/images/NetworkImage'
import styles from './GroupAvatars.module.css'

interface Props {
  avatars: readonly string[]
  /** The frame's colours, where the assistant plays a persona. */
  borderType: BorderType
  isPersona: boolean
  isGame: boolean
}

/** The picture that stands for a group; up to four of them in one square. */
export function GroupAvatars({ avatars, borderType, isPersona, isGame }: Props) {
  if (avatars.length > 1 && !isGame) {
    return (
      <div className={styles.collage}>
        {avatars.slice(0, 4).map((avatar, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two may be alike
          <span key={index} className={styles.tile}>
            <Avatar address={avatar} />
          </span>
        ))}
      </div>
    )
  }
  const avatar = (
    <BorderAvatar borderType={borderType} isBorderShown={isPersona}>
      <Avatar address={avatars[0] ?? ''} />
    </BorderAvatar>
  )
  if (!isGame) return avatar
  return (
    <GradientBorderContainer strokeWidth={1} borderRadius={8} gradients={gameBorderGradients}>
      {avatar}
    </GradientBorderContainer>
  )
}

const gameBorderGradients = [
  'linear-gradient(135deg, #fff, rgb(255 255 255 / 20%) 34%, #fff 55%, rgb(255 255 255 / 30%))',
]

function Avatar({ address: url }: { address: string }) {
  const source = resolveAssetUrl(url || svgUrl('ic_default_group_avatar'))
  // The app's own drawings are here already.
  if (source.startsWith('/pictures/')) return <img className={styles.drawing} src={source} alt="" />
  return (
    <NetworkImage
      url={source}
      errorView={<img className={styles.drawing} src={svgUrl('ic_default_group_avatar')} alt="" />}
    />
  )
}
