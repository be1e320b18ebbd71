import { PictureIcon } from '../../../ui/widgets/PictureIcon'
import styles from './FileCard.module.css'

/** A file of which the app only knows the name. */
export function FileCard({ address }: { address: string }) {
  return (
    <div className={styles.card}>
      <PictureIcon name="icon_unknown" size={28} />
      <p>
        <b>{fileName(address)}</b>
        未知类型
      </p>
    </div>
  )
}

/** The last part of its address. */
export function fileName(address: string): string {
  const name = URL.canParse(address) && new URL(address).pathname.split('/').at(-1)
  if (!name) return '未知文件'
  try {
    return decodeURIComponent(name)
  } catch {
    return name
  }
}
