import type { Backend } from '../Backend'
import { onlyHere } from '../onlyHere'
import { objectOf, text } from '../schemas'

interface Release {
  version_name: string
  download_url: string
  force_update: boolean
}

/** No version is newer than the running one, until somebody at this machine announces one. */
export function versionCheckRoutes({ app, store }: Backend): void {
  const releases = store.collection<Release>('releases')

  app.get<{ Querystring: { current_version?: string } }>('/api/version/check', async ({ query }) => {
    const latest = releases.get('latest')
    if (!latest || latest.version_name === query.current_version) {
      return { force_update: false, has_new_version: false, latest_version: null }
    }
    const { force_update, version_name, download_url } = latest
    return {
      force_update,
      has_new_version: true,
      latest_version: { version_name, version_code: null, download_url, release_notes: null },
    }
  })

  app.put<{ Body: Release }>(
    '/dev/latest-version',
    {
      schema: {
        body: objectOf({ version_name: text, download_url: text, force_update: { type: 'boolean' } }),
      },
    },
    async ({ body, ip }) => {
      onlyHere(ip)
      releases.put('latest', body)
      return body
    },
  )
}
