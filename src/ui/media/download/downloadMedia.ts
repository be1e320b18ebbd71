import { loadingIndicator } from '../../../core/feedback/loadingIndicator'
import { showFailToast } from '../../../core/feedback/toastUtil'
import { S } from '../../../l10n/S'
import type { ProductImageModel } from '../../../model/product/ProductImageModel'
import { fileCache } from '../../../platform/files/FileCache'
import { mimeType } from '../../../platform/files/mimeType'
import { saveToDownloads } from '../../../platform/files/saveToDownloads'
import { browserPermissions } from '../../../platform/permissions/browserPermissions'
import { savePermissionDialog } from '../../pages'
import { openExternalUrl } from '../web/openExternalUrl'

/** All that are under way in the whole app, by the id that `downloadMedia` resolves to. */
const activeDownloads = new Map<string, AbortController>()

/**
 * Saves a picture or film of the network among the phone's downloads, and says what became of it. Resolves to the
 * download's id, or to nothing when it is not saved.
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
  const closing = new AbortController()
  activeDownloads.set(id, closing)
  loadingIndicator.show(S.current.saving, cancelAllDownloads)
  try {
    const file = await fetchMedia(url, closing.signal)
    // What was kept on the phone has lost its type.
    const type = file.type || (mimeType(new URL(url, location.href).pathname) ?? '')
    const ending = kind === 'video' ? 'mp4' : (/^image\/(\w+)/.exec(type)?.[1] ?? 'jpg')
    saveToDownloads(file, `${uniqueFileName(title)}.${ending}`)
    loadingIndicator.showSuccess(S.current.saved)
    return id
  } catch (error) {
    loadingIndicator.dismiss()
    if (closing.signal.aborted) showFailToast(S.current.cancel)
    // The browser may show it all the same, and offers to save it there.
    else if (await isBlockedByCors(url, error)) openExternalUrl(url)
    else showDownloadError()
  } finally {
    activeDownloads.delete(id)
  }
}

/** Also those that other pages have begun. */
export function cancelAllDownloads(): void {
  for (const closing of activeDownloads.values()) closing.abort()
  activeDownloads.clear()
  loadingIndicator.dismiss()
}

const showDownloadError = () => showFailToast(S.current.networkConnectionFailedPleaseTryAgain)

async function ensureSavePermission(): Promise<boolean> {
  const state = await browserPermissions.check('photos')
  if (state === 'granted') return true
  const answer = state === 'denied' ? await browserPermissions.request('photos') : 'denied'
  if (answer === 'denied') void savePermissionDialog.open({})
  return answer === 'granted'
}

/** A film of any length: the browser puts it on the disk while it arrives. */
async function fetchMedia(url: string, signal: AbortSignal): Promise<Blob> {
  if (await fileCache.isCached(url)) return fileCache.file(url)
  const reply = await fetch(url, { credentials: 'omit', signal })
  const file = await reply.blob()
  // A network that wants a sign-in first answers everything with a page of its own.
  if (!reply.ok || !file.size || file.type.startsWith('text/')) throw new Error(`${url}: ${reply.status}`)
  return file
}

/** Some hosts let their pictures be shown but not read; to a script that looks like a broken network. */
async function isBlockedByCors(url: string, error: unknown): Promise<boolean> {
  if (!(error instanceof TypeError) || new URL(url, location.href).origin === location.origin) return false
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
