import { S } from '../../l10n/S'
import type { SvgName } from '../pictures/SvgName'
import styles from './ShareActionListWidget.module.css'
import { SvgIcon } from './SvgIcon'

/** Something to do with what is shared. */
export interface ShareOptionData {
  icon: SvgName
  label: string
  /** Before the row's own handler. */
  onTap?: () => void
  /** Which app it goes to. */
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
  /** Other apps. */
  apps: readonly ShareOptionData[]
  options: readonly ShareOptionData[]
  onTap?: (option: ShareOptionData) => void
}

/** Where to share to: other apps, and below them what else there is. */
export function ShareActionListWidget({ apps, options, onTap }: Props) {
  return (
    <div className={styles.rows}>
      {[apps, options].map(
        (row, index) =>
          row.length > 0 && (
            // biome-ignore lint/suspicious/noArrayIndexKey: there are two, in this order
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
