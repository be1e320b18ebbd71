import { page } from '../../core/navigator/page'

// Only `DebugButton` opens these pages, and only debug builds contain that button.

export const debugPage = page('/DebugPage', async () => (await import('./DebugPage')).DebugPage)

export const logViewerPage = page(
  '/LogViewerPage',
  async () => (await import('./LogViewerPage')).LogViewerPage,
)

export const iapDemoPage = page('/IapDemoPage', async () => (await import('./IapDemoPage')).IapDemoPage)
