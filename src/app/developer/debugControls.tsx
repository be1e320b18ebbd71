/*
 * Supplies the building blocks of the developer pages: titled sections, rows that copy a value,
 * action buttons and text inputs. None of them keeps state, so the page that renders them owns the
 * data and gets each tap or edit through a callback. Only the rows act by themselves: a tap goes
 * to `copyToClipboard`.
 */
import type { ReactNode } from 'react'
import { showSuccessToast } from '../../core/feedback/toastUtil'
import { clipboard } from '../../platform/clipboard/clipboard'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './debugControls.module.css'

/**
 * The toast depends on the result of the write, so a write that resolves to false shows no message
 * here. `label` appears in the toast but isn't copied.
 */
export async function copyToClipboard(label: string, value: string): Promise<void> {
  if (await clipboard.write(value)) showSuccessToast(`${label} 已复制到剪贴板`)
}

export const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className={styles.section}>
    <h2>{title}</h2>
    {children}
  </section>
)

/** A tap copies the full value, even if only a part of it is shown. */
export const InfoRow = ({
  label,
  value,
  displayValue = value,
}: {
  label: string
  value: string
  /**
   * Changes only what is on screen, for example to a masked text. Without it, the row shows
   * `value`.
   */
  displayValue?: string
}) => (
  <button type="button" className={styles.info} onClick={() => void copyToClipboard(label, value)}>
    <span>{label}:</span>
    <strong>{displayValue}</strong>
    <SvgIcon name="icon_copy" size={16} color="#888" />
  </button>
)

interface ActionButtonProps {
  onTap: () => void
  isDisabled?: boolean
  children: ReactNode
}

export const ActionButton = ({ onTap, isDisabled = false, children }: ActionButtonProps) => (
  <button type="button" className={styles.action} disabled={isDisabled} onClick={onTap}>
    {children}
  </button>
)

interface DebugTextFieldProps {
  label: string
  placeholder: string
  value: string
  /**
   * Gets the whole new text. The caller has to pass it back as `value`, or the input returns to
   * its old text.
   */
  onChange: (text: string) => void
  /**
   * Only chooses the on-screen keyboard. The input's type stays "text", so the browser doesn't
   * validate URLs.
   */
  inputMode?: 'url' | 'text'
}

export const DebugTextField = ({
  label,
  placeholder,
  value,
  onChange,
  inputMode = 'text',
}: DebugTextFieldProps) => (
  <label className={styles.field}>
    {label}
    <input
      type="text"
      inputMode={inputMode}
      autoCapitalize="none"
      autoComplete="off"
      placeholder={placeholder}
      value={value}
      onChange={(event) => onChange(event.target.value)}
    />
  </label>
)
