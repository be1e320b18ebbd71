/*
 * Chooses between three layouts for a group's picture: a collage, a single avatar, or a single
 * avatar inside a gradient frame for games. All of them draw their images through `Avatar`, which
 * decides between a bundled illustration and a network image and supplies the default picture.
 */
import { resolveLegacyAssetUrl, svgUrl } from '../../../ui/pictures/svgUrl'
import { GradientBorderContainer } from '../../../ui/widgets/boxes/GradientBorderContainer'
import { BorderAvatar, type BorderType } from '../../../ui/widgets/images/BorderAvatar'
import { NetworkImage } from '../../../ui/widgets/images/NetworkImage'
import styles from './GroupAvatars.module.css'

interface Props {
  avatars: readonly string[]
  /** Border colors for a persona. */
  borderType: BorderType
  isPersona: boolean
  isGame: boolean
}

/** A group's avatar, or a collage of up to four members' avatars. */
export function GroupAvatars({ avatars, borderType, isPersona, isGame }: Props) {
  // Five avatars give a collage of the first four. A game with several avatars skips this and
  // shows only its first one.
  if (avatars.length > 1 && !isGame) {
    return (
      <div className={styles.collage}>
        {avatars.slice(0, 4).map((avatar, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: avatars may be duplicates
          <span key={index} className={styles.tile}>
            <Avatar url={avatar} />
          </span>
        ))}
      </div>
    )
  }
  // An empty list passes an empty URL on, which `Avatar` replaces with the default picture.
  const avatar = (
    <BorderAvatar borderType={borderType} isBorderShown={isPersona}>
      <Avatar url={avatars[0] ?? ''} />
    </BorderAvatar>
  )
  if (!isGame) return avatar
  return (
    <GradientBorderContainer strokeWidth={1} borderRadius={8} gradients={gameBorderGradients}>
      {avatar}
    </GradientBorderContainer>
  )
}

/**
 * Read only when a game is rendered, after the module has loaded, so it can stand below its use.
 */
const gameBorderGradients = [
  'linear-gradient(135deg, #fff, rgb(255 255 255 / 20%) 34%, #fff 55%, rgb(255 255 255 / 30%))',
]

function Avatar({ url }: { url: string }) {
  // `||` rather than `??`, so that an empty URL also gets the default picture.
  const source = resolveLegacyAssetUrl(url || svgUrl('ic_default_group_avatar'))
  // The app's own illustrations are bundled and need no cache.
  if (source.startsWith('/pictures/')) return <img className={styles.illustration} src={source} alt="" />
  return (
    <NetworkImage
      url={source}
      errorView={<img className={styles.illustration} src={svgUrl('ic_default_group_avatar')} alt="" />}
    />
  )
}
