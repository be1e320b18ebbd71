/*
 * Launches a separate Chromium with the project's Playwright settings plus fake media devices, and
 * returns a page in a fresh context.
 */
import type { BrowserType, Page } from '@playwright/test'
import config from '../playwright.config'

/** Opens a page in a separate browser, whose camera and microphone play these files. */
export async function openPageWithFakeMedia(
  chromium: BrowserType,
  url: string,
  devices: { audioFile?: string; videoFile?: string },
): Promise<Page> {
  // The launch options go to the browser and the rest to the context. The config must define
  // `use`, `launchOptions` and `args`.
  const { launchOptions, ...contextOptions } = config.use!
  const browser = await chromium.launch({
    ...launchOptions,
    args: [
      ...launchOptions!.args!,
      '--use-fake-ui-for-media-stream',
      ...(devices.audioFile ? [`--use-file-for-fake-audio-capture=${devices.audioFile}`] : []),
      ...(devices.videoFile ? [`--use-file-for-fake-video-capture=${devices.videoFile}`] : []),
    ],
  })
  const context = await browser.newContext({
    ...contextOptions,
    baseURL: url,
    permissions: ['microphone', 'camera'],
    serviceWorkers: 'block',
  })
  // Callers close the browser through the page's context.
  return context.newPage()
}
