/*
 * Keeps the announced release under one fixed key and compares it with the version that each check
 * reports. Before the first announcement there is no entry, and nobody is offered an update.
 */
import { type EndpointRequest, endpoint } from '../../src/core/api/endpoint'
import { flag, text } from '../../src/core/json/Codec'
import { getUpdateInfo } from '../../src/model/releaseEndpoints'
import type { Backend } from '../Backend'
import { requireLocalRequest } from '../requireLocalRequest'
import { servePublic } from '../serve'

const releaseFields = { version_name: text, download_url: text, force_update: flag }
const announceVersion = endpoint('PUT', '/dev/latest-version', releaseFields)

/** Offers no update until one is announced with `PUT /dev/latest-version`. */
export function versionCheckRoutes(backend: Backend): void {
  const releases = backend.store.collection<EndpointRequest<typeof releaseFields>>('releases')

  servePublic(backend, getUpdateInfo, ({ current_version }) => {
    const latest = releases.get('latest')
    // Any version text other than the announced one counts as outdated, so announcing 1.9.0 also
    // offers it to an app that runs 2.0.0.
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

  servePublic(backend, announceVersion, (latest, { request }) => {
    // Runs before the release is stored, because this route is served without a sign-in.
    requireLocalRequest(request)
    releases.put('latest', latest)
    return latest
  })
}
