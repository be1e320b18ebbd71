import type { BrowserType, Page } from '@playwright/test'
import config from '../playwright.config'

/** A page on a phone of its own, whose camera and microphone give what these files hold. */
export async function openBrowser(
  chromium: BrowserType,
  address: string,
  devices: { audioFile?: string; videoFile?: string },
): Promise<Page> {
  const { launchOptions, ...phone } = config.use!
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
    ...phone,
    baseURL: address,
    permissions: ['microphone', 'camera'],
    serviceWorkers: 'block',
  })
  return context.newPage()
}
