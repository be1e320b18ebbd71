/*
 * Shows the current environment and lets developers switch to another or enter an address of their
 * own. Both ways ask for confirmation and call `onChanged` afterwards, so that the page shows the
 * new values. Switching also signs the user out and reloads the app, whereas applying an address
 * stores it and asks for a restart.
 */
import { useState } from 'react'
import { ApiProvider } from '../../core/ApiProvider'
import type { Environment } from '../../core/environment/Environment'
import { EnvironmentConfig } from '../../core/environment/EnvironmentConfig'
import { Global } from '../../core/environment/Global'
import { showFailToast, showSuccessToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import { StorageService } from '../../core/StorageService'
import { confirmInChinese } from './confirmInChinese'
import { ActionButton, DebugTextField, InfoRow, Section } from './debugControls'
import styles from './EnvironmentSection.module.css'

/** The label of the button, and the word used within a sentence. */
const environmentLabels: Record<Environment, [label: string, word: string]> = {
  production: ['正式环境', '正式'],
  development: ['测试环境', '测试'],
  gcp: ['GCP环境', 'GCP'],
  preview: ['Preview环境', 'Preview'],
  custom: ['自定义环境', '自定义'],
}
/**
 * 'custom' has no button, because it needs an address, which the text field below takes.
 */
const selectableEnvironments = ['production', 'development', 'gcp', 'preview'] as const

/** Selects the back end that the app connects to. */
export function EnvironmentSection({ onChanged }: { onChanged: () => void }) {
  const config = locator.find(EnvironmentConfig)
  const { environment: currentEnvironment } = config
  // A draft that starts with the stored address. Typing changes nothing else until `applyUrl` has
  // checked and confirmed it.
  const [url, setUrl] = useState(config.customUrl ?? '')

  const selectEnvironment = async (environment: Environment) => {
    // Uses the short word because the sentence adds "环境" itself: '正式' gives "正式环境", while the
    // label would repeat the ending.
    const question = `确定要切换到${environmentLabels[environment][1]}环境吗？\n\n切换后需要重启应用才能生效。`
    if (!(await confirmInChinese('切换环境', question))) return
    // Not awaited, as it ends with a reload. It runs without a pause up to its first `await`, so
    // the environment is switched and the token cleared by the time `onChanged` renders the page.
    void switchEnvironment(environment)
    onChanged()
  }
  const applyUrl = async () => {
    const newUrl = url.trim()
    // The checks run from cheap to interruptive: an empty or malformed address gets a toast, and
    // only a valid one reaches the question.
    if (!newUrl) return showFailToast('请输入自定义地址')
    if (!isHttpUrl(newUrl)) return showFailToast('请输入有效的URL地址')
    const question = `确定要应用自定义地址吗？\n\n新地址: ${newUrl}\n\n应用后需要重启应用才能生效。`
    if (!(await confirmInChinese('应用自定义地址', question))) return
    config.setCustomUrl(newUrl)
    onChanged()
    showSuccessToast('自定义地址已应用，请重启应用生效')
  }
  return (
    <Section title="环境配置">
      <InfoRow label="当前环境" value={environmentLabels[currentEnvironment][0]} />
      <InfoRow label="API地址" value={Global.globalBaseUrl} />
      <div className={styles.choices}>
        {selectableEnvironments.map((environment) => (
          <ActionButton
            key={environment}
            isDisabled={environment === currentEnvironment}
            onTap={() => void selectEnvironment(environment)}
          >
            {environmentLabels[environment][0]}
          </ActionButton>
        ))}
      </div>
      <DebugTextField
        label="自定义地址:"
        placeholder="请输入API地址 (例: https://api.example.com)"
        inputMode="url"
        value={url}
        onChange={setUrl}
      />
      <ActionButton onTap={() => void applyUrl()}>应用自定义地址</ActionButton>
    </Section>
  )
}

/** Signs out and reloads the app, because an account only exists on its own back end. */
async function switchEnvironment(environment: Environment): Promise<void> {
  locator.find(EnvironmentConfig).switchEnvironment(environment)
  const api = locator.find(ApiProvider)
  api.setIsLoggingOut()
  api.clearToken()
  // Only deletes what this phone has stored. The account still exists on its back end.
  const cleanUpDone = sessionLifecycle.cleanUpSession({ deleteAccount: true })
  showSuccessToast('环境已切换，请重启应用生效')
  // A reload ends whatever the page is still doing, so the clean-up and the pending storage writes
  // have to finish first. The two seconds run alongside them and leave time to read the toast.
  await Promise.all([
    cleanUpDone,
    locator.find(StorageService).storage.saved,
    new Promise((resolve) => setTimeout(resolve, 2000)),
  ])
  location.reload()
}

export const isHttpUrl = (text: string): boolean => /^https?:\/\//i.test(text) && URL.canParse(text)
