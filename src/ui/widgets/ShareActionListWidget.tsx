import { S } from '../../l10n/S'
import type { SvgName } from '../pictures/SvgName'
import styles from './ShareActionListWidget.module.css'
import { SvgIcon } from './SvgIcon'

/** Another app to share to, or an action such as copying the link. */
export interface ShareOptionData {
  icon: SvgName
  label: string
  /** Called before the list's `onTap`. */
  onTap?: () => void
  app?: 'whatsapp' | 'x'
}

export const ShareOptionData = {
  copyLink: (onTap: () => void): ShareOptionData => ({
    icon: 'share_copylink',
    label: S.current.copyLink,
    onTap,
  }),
}

export const defaultThirdShareOptions: readonly ShareOptionData[] = [
  { icon: 'share_whatsapp', label: 'WhatsApp', app: 'whatsapp' },
  { icon: 'share_xapp', label: 'X', app: 'x' },
]

interface Props {
  apps: readonly ShareOptionData[]
  options: readonly ShareOptionData[]
  onTap?: (option: ShareOptionData) => void
}

/** Share options in two rows: other apps, then actions. */
export function ShareActionListWidget({ apps, options, onTap }: Props) {
  return (
    <div className={styles.rows}>
      {[apps, options].map(
        (row, index) =>
          row.length > 0 && (
            // biome-ignore lint/suspicious/noArrayIndexKey: the two rows never change places
            <div key={index} className={styles.row}>
              {row.map((option) => (
                <button
                  key={option.label}
                  type="button"
                  onClick={() => {
                    option.onTap?.()
                    onTap?.(option)
                  }}
                >
                  <SvgIcon name={option.icon} size={60} />
                  <span>{option.label}</span>
                </button>
              ))}
            </div>
          ),
      )}
    </div>
  )
}
