import { progressPopup } from '../../../core/feedback/progressPopup'
import { showFailToast } from '../../../core/feedback/toastUtil'
import { S } from '../../../l10n/S'
import type { ProductImageModel } from '../../../model/product/ProductImageModel'
import { fileCache } from '../../../platform/files/FileCache'
import { mimeType } from '../../../platform/files/mimeType'
import { saveToDownloads } from '../../../platform/files/saveToDownloads'
import { browserPermissions } from '../../../platform/permissions/browserPermissions'
import { savePermissionDeniedDialog } from '../../pages'
import { openAppLinkOrExternalUrl } from '../web/openAppLinkOrExternalUrl'

/** Running downloads of the whole app, by the id that `downloadMedia` resolves to. */
const activeDownloads = new Map<string, AbortController>()

/**
 * Saves an image or video to the phone's downloads and tells the user the result. Resolves to the download's id, or to
 * undefined if nothing was saved.
 */
export async function downloadMedia(
  kind: 'image' | 'video',
  { url = '', title }: ProductImageModel,
): Promise<string | undefined> {
  if (!url) {
    showDownloadError()
    return
  }
  if (!(await ensureSavePermission())) return
  const id = `${kind}_${hashOf(url)}_${Date.now()}`
  const abortController = new AbortController()
  activeDownloads.set(id, abortController)
  progressPopup.show(S.current.saving, cancelAllDownloads)
  try {
    const file = await fetchMedia(url, abortController.signal)
    // Files from the cache have no type.
    const type = file.type || (mimeType(new URL(url, location.href).pathname) ?? '')
    const extension = kind === 'video' ? 'mp4' : (/^image\/(\w+)/.exec(type)?.[1] ?? 'jpg')
    saveToDownloads(file, `${uniqueFileName(title)}.${extension}`)
    progressPopup.showSuccess(S.current.saved)
    return id
  } catch (error) {
    progressPopup.dismiss()
    if (abortController.signal.aborted) showFailToast(S.current.cancel)
    // The browser can still open the file, and the user can save it there.
    else if (await isBlockedByCors(url, error)) openAppLinkOrExternalUrl(url)
    else showDownloadError()
  } finally {
    activeDownloads.delete(id)
  }
}

/** Includes downloads that were started on other pages. */
export function cancelAllDownloads(): void {
  for (const abortController of activeDownloads.values()) abortController.abort()
  activeDownloads.clear()
  progressPopup.dismiss()
}

const showDownloadError = () => showFailToast(S.current.networkConnectionFailedPleaseTryAgain)

async function ensureSavePermission(): Promise<boolean> {
  const state = await browserPermissions.check('photos')
  if (state === 'granted') return true
  const newState = state === 'prompt' ? await browserPermissions.request('photos') : state
  const hasJustRefused = state === 'prompt' && newState === 'denied'
  if (newState !== 'granted' && !hasJustRefused) void savePermissionDeniedDialog.open({})
  return newState === 'granted'
}

/** Reads the response with `blob()`, so that the browser can write long videos to disk while they arrive. */
async function fetchMedia(url: string, signal: AbortSignal): Promise<Blob> {
  if (await fileCache.isCached(url)) return fileCache.file(url)
  const response = await fetch(url, { credentials: 'omit', signal })
  const file = await response.blob()
  const isCaptivePortalPage = file.type.startsWith('text/')
  if (!response.ok || !file.size || isCaptivePortalPage) throw new Error(`${url}: ${response.status}`)
  return file
}

/** True if the host is reachable but doesn't allow reading the file. `fetch` reports both as the same `TypeError`. */
async function isBlockedByCors(url: string, error: unknown): Promise<boolean> {
  if (!(error instanceof TypeError)) return false
  const isSameOrigin = new URL(url, location.href).origin === location.origin
  if (isSameOrigin) return false
  return fetch(url, { method: 'HEAD', mode: 'no-cors', credentials: 'omit' }).then(
    () => true,
    () => false,
  )
}

function uniqueFileName(title = ''): string {
  const name = title.replace(/[^\w\s-]/g, '').trim() || 'zorvi'
  return `${name}_${Date.now()}`
}

const hashOf = (text: string): number =>
  [...text].reduce((hash, letter) => (hash * 31 + letter.codePointAt(0)!) >>> 0, 7)
