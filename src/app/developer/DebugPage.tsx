/*
 * Puts the developer tools together on one page: app details, environment, user, network, cache
 * and logs. The sections read stored values while rendering, and those that change values shown
 * elsewhere report it through `onChanged`, which renders the whole page again. The log viewer and
 * the store test open as pages of their own.
 */
import { useReducer } from 'react'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { FirebaseApi } from '../../notifications/FirebaseApi'
import { packageInfo } from '../../platform/package/packageInfo'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CacheSection } from './CacheSection'
import styles from './DebugPage.module.css'
import { ActionButton, InfoRow, Section } from './debugControls'
import { iapDemoPage, logViewerPage } from './debugPages'
import { EnvironmentSection } from './EnvironmentSection'
import { maskSecret } from './maskSecret'
import { NetworkSection } from './NetworkSection'

/** Shows developers details about the app and the signed-in user, with settings and tools for testing. */
export function DebugPage() {
  // Stored values aren't observable, so the page has to render again after a change.
  const [, rerender] = useReducer((count: number) => count + 1, 0)
  // Each `rerender` raises the count, so the state differs and React doesn't skip the render.
  // `NetworkSection` doesn't need it, as it keeps what it shows in its own state.
  return (
    <div className={styles.page}>
      <ComAppBar title="Debug 调试页面" backgroundColor="#fff" leadingColor="#000" textColor="#000" />
      <div className={styles.sections}>
        <Section title="应用信息">
          <InfoRow label="应用名称" value={packageInfo.appName} />
          <InfoRow label="包名" value={packageInfo.applicationId} />
          <InfoRow label="版本号" value={packageInfo.version} />
          <InfoRow label="构建号" value={packageInfo.buildNumber} />
          <InfoRow label="平台" value="Android" />
        </Section>
        <EnvironmentSection onChanged={rerender} />
        <UserSection />
        <NetworkSection />
        <CacheSection onChanged={rerender} />
        <Section title="日志工具">
          <ActionButton onTap={() => void logViewerPage.open()}>查看应用日志</ActionButton>
          <ActionButton onTap={() => void iapDemoPage.open()}>打开 IAP Demo 页面</ActionButton>
        </Section>
      </div>
    </div>
  )
}

/**
 * Has no state or props and relies on the page's render to read the storage again, for instance
 * after the token was cleared. Wrapping it in `memo` would leave old values on screen.
 */
function UserSection() {
  const storage = locator.find(StorageService)
  const { access_token: token } = storage.getLoginData()
  // The defaults only replace undefined; an empty string is shown as it is.
  const { id = 'N/A', username = 'N/A', email = 'N/A' } = storage.getUserInfoData()
  const { pushToken } = FirebaseApi
  return (
    <Section title="用户信息">
      <InfoRow label="登录状态" value={token ? '已登录' : '未登录'} />
      {token && <InfoRow label="Token" value={token} displayValue={maskSecret(token)} />}
      {pushToken && <InfoRow label="Firebase Token" value={pushToken} />}
      <InfoRow label="用户ID" value={id} />
      <InfoRow label="用户名" value={username} />
      <InfoRow label="邮箱" value={email} />
    </Section>
  )
}
