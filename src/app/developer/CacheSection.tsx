/*
 * Lets developers look at the stored values, clear them all, or clear only the sign-in token. Both
 * clearing actions ask first, then call `onChanged` so that the surrounding page reads the storage
 * again. The stored values are listed in a dialog of their own, where tapping one copies it.
 */
import { ApiProvider } from '../../core/ApiProvider'
import { showSuccessToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { DialogPage } from '../../ui/dialogs/DialogPage'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './CacheSection.module.css'
import { confirmInChinese } from './confirmInChinese'
import { ActionButton, copyToClipboard, Section } from './debugControls'
import { maskIfProtected } from './maskSecret'

const storageDialog = page('/StorageInfoDialog', () => StorageDialog, { kind: 'dialog' })

export function CacheSection({ onChanged }: { onChanged: () => void }) {
  const clearCache = async () => {
    // Declining ends the action before anything is changed.
    if (!(await confirmInChinese('清除缓存', '确定要清除所有缓存数据吗？'))) return
    locator.find(StorageService).storage.clear()
    onChanged()
    showSuccessToast('缓存已清除')
  }
  const clearUserData = async () => {
    if (!(await confirmInChinese('清除用户数据', '确定要清除用户登录信息吗？'))) return
    // Only the token is dropped here. Leaving the home page is up to `openDebugPage` in the debug
    // button's file, which checks the token after the debug page.
    locator.find(ApiProvider).clearToken()
    onChanged()
    showSuccessToast('用户数据已清除')
  }
  return (
    <Section title="缓存管理">
      <ActionButton onTap={() => void storageDialog.open()}>查看存储信息</ActionButton>
      <ActionButton onTap={() => void clearCache()}>清除所有缓存</ActionButton>
      <ActionButton onTap={() => void clearUserData()}>清除用户数据</ActionButton>
    </Section>
  )
}

/**
 * Reads the storage when it renders, so later changes don't appear by themselves. The list shows
 * what `maskIfProtected` returns, while a tap copies the full value.
 */
function StorageDialog() {
  const { storage } = locator.find(StorageService)
  // Turns each value into text, so true becomes "true" and a missing value "null".
  const entries = storage.keys().map((key) => [key, String(storage.get(key) ?? null)] as const)
  return (
    <DialogPage>
      <div className={styles.dialog}>
        <h2>存储信息</h2>
        <ul>
          {entries.map(([key, value]) => (
            <li key={key}>
              <button type="button" title="复制内容" onClick={() => void copyToClipboard(key, value)}>
                <span>
                  <strong>{key}</strong>
                  {maskIfProtected(key, value)}
                </span>
                <SvgIcon name="icon_copy" size={16} color="#888" />
              </button>
            </li>
          ))}
        </ul>
        <ActionButton onTap={() => navigator.pop()}>关闭</ActionButton>
      </div>
    </DialogPage>
  )
}
