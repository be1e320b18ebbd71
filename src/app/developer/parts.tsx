/*
 * Renders the sections, copyable rows, buttons and inputs that a developer page is put together
 * from. Data comes in through props and goes out through callbacks, and nothing is stored between
 * renders. A tapped row calls `copy`, which reports success with a toast.
 */
import type { ReactNode } from 'react'
import { showSuccessToast } from '../../core/feedback/toastUtil'
import { clipboard } from '../../platform/clipboard/clipboard'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import styles from './parts.module.css'

/**
 * Waits for the write before the toast, so that success isn't announced too early. If `write`
 * resolves to false, no toast follows.
 */
export async function copy(label: string, value: string): Promise<void> {
  if (await clipboard.write(value)) showSuccessToast(`${label} 已复制到剪贴板`)
}

export const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className={styles.section}>
    <h2>{title}</h2>
    {children}
  </section>
)

/** A tap copies the value, which may be longer than what is shown of it. */
export const InfoRow = ({
  label,
  value,
  shown = value,
}: {
  label: string
  value: string
  /**
   * Display text only: "abcd••••••••wxyz" can stand for a long value, and `copy` still gets
   * `value`.
   */
  shown?: string
}) => (
  <button type="button" className={styles.info} onClick={() => void copy(label, value)}>
    <span>{label}:</span>
    <strong>{shown}</strong>
    <PictureIcon name="icon_copy" size={16} color="#888" />
  </button>
)

interface ActionProps {
  onTap: () => void
  /**
   * Sets the native `disabled` attribute, so a disabled button doesn't call `onTap`.
   */
  isDisabled?: boolean
  children: ReactNode
}

export const Action = ({ onTap, isDisabled = false, children }: ActionProps) => (
  <button type="button" className={styles.action} disabled={isDisabled} onClick={onTap}>
    {children}
  </button>
)

interface FieldProps {
  label: string
  hint: string
  text: string
  /**
   * The input is controlled: an edit stays visible only if the caller stores the text and passes
   * it back as `text`.
   */
  onChange: (text: string) => void
  inputMode?: 'url' | 'text'
}

export const Field = ({ label, hint, text, onChange, inputMode = 'text' }: FieldProps) => (
  <label className={styles.field}>
    {label}
    <input
      type="text"
      inputMode={inputMode}
      autoCapitalize="none"
      autoComplete="off"
      placeholder={hint}
      value={text}
      onChange={(event) => onChange(event.target.value)}
    />
  </label>
)
