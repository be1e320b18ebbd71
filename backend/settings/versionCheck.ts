/*
 * Tells the app whether a newer version exists, and lets a developer announce one. Both routes
 * share a single stored entry, latest: the announcement writes it and the check reads it.
 */
import { call, type Question } from '../../src/core/api/call'
import { flag, text } from '../../src/core/json/Codec'
import { getLatestVersion } from '../../src/model/releaseCalls'
import type { Backend } from '../Backend'
import { onlyHere } from '../onlyHere'
import { serveAnybody } from '../serve'

const release = { version_name: text, download_url: text, force_update: flag }
const announceVersion = call('PUT', '/dev/latest-version', release)

/** No version is newer than the running one, until somebody at this machine announces one. */
export function versionCheckRoutes(backend: Backend): void {
  const releases = backend.store.collection<Question<typeof release>>('releases')

  serveAnybody(backend, getLatestVersion, ({ current_version }) => {
    const latest = releases.get('latest')
    // Versions are compared for equality, not order. After 2.0.0 is announced, 1.0.0 is offered
    // the update and 2.0.0 isn't.
    if (!latest || latest.version_name === current_version) {
      return { force_update: false, has_new_version: false, latest_version: null }
    }
    const { force_update, version_name, download_url } = latest
    return {
      force_update,
      has_new_version: true,
      latest_version: { version_name, version_code: null, download_url, release_notes: null },
    }
  })

  serveAnybody(backend, announceVersion, (latest, { request }) => {
    // Has to stand before the write, so that a refused request leaves the stored release alone.
    onlyHere(request)
    releases.put('latest', latest)
    return latest
  })
}
