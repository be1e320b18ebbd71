import { PictureIcon } from '../PictureIcon'
import { PersonaPlaceholder } from './PersonaPlaceholder'
import { type PersonaIconType, personaPicture } from './personaPicture'

interface Props {
  type: PersonaIconType
  /** The key of the option: "INTJ", "Aries", "Male". */
  value: string | undefined
  size: number
  color?: string
}

/** The sign of one side of a character; a blank one where there is none for it. */
export function PersonaIcon({ type, value, size, color = type === 'gender' ? '#a29dff' : undefined }: Props) {
  const name = personaPicture(type, value)
  if (!name) return <PersonaPlaceholder type={type} size={size} />
  return <PictureIcon name={name} size={size} color={color} />
}
