/*
 * Edits two stored debug settings, network logging and a text to put before URLs, and tests the
 * connection to the back end. The settings are copied into component state when the section
 * mounts, and each change is written back to the storage; here they are only stored, not applied.
 */
import { useState } from 'react'
import { ApiProvider } from '../../core/ApiProvider'
import { showFailToast, showInfoToast, showSuccessToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { Switch } from '../../ui/widgets/Switch'
import { ActionButton, DebugTextField, Section } from './debugControls'
import styles from './NetworkSection.module.css'

const logsKey = 'debug_network_logs'
const prefixKey = 'debug_url_append_text'

export function NetworkSection() {
  const { storage } = locator.find(StorageService)
  const [isLogging, setLogging] = useState(storage.getBoolean(logsKey) ?? false)
  const [prefix, setPrefix] = useState(storage.getString(prefixKey) ?? '')

  const toggleLogs = () => {
    // `isLogging` keeps its old value throughout this call, even after `setLogging`, so the toast
    // for true says that logging was turned off.
    storage.set(logsKey, !isLogging)
    setLogging(!isLogging)
    showSuccessToast(isLogging ? '已关闭网络日志' : '已开启网络日志')
  }
  const applyPrefix = () => {
    // Spaces around the text are dropped before storing. An empty text is stored too, which clears
    // the setting.
    const text = prefix.trim()
    storage.set(prefixKey, text)
    showSuccessToast(text ? `URL拼接文本已应用: ${text}` : 'URL拼接文本已清空')
  }
  return (
    <Section title="网络调试">
      <Switch className={styles.logs} isOn={isLogging} onToggle={toggleLogs}>
        <span>
          显示网络请求日志
          <small>在控制台显示详细的网络请求和响应</small>
        </span>
      </Switch>
      <DebugTextField
        label="URL拼接文本:"
        placeholder="请输入要拼接到URL前面的文本"
        value={prefix}
        onChange={setPrefix}
      />
      <ActionButton onTap={applyPrefix}>应用URL拼接文本</ActionButton>
      <ActionButton onTap={() => void testConnection()}>测试网络连接</ActionButton>
    </Section>
  )
}

async function testConnection(): Promise<void> {
  showInfoToast('测试网络连接中...')
  const { status, statusText } = await locator.find(ApiProvider).request('GET', '/api/version/check')
  // A missing or zero status means that no HTTP answer came, so the status text is shown instead.
  // Of the answers, 204 counts as fine and 404 as a fault.
  if (!status) showFailToast(`网络连接失败: ${statusText}`)
  else if (status >= 200 && status < 300) showSuccessToast('网络连接正常')
  else showFailToast(`网络连接异常: ${status}`)
}
