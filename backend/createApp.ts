import fastify, { type FastifyInstance } from 'fastify'
import { sanitizeJson } from '../src/core/json/sanitizeJson'
import { createDemoAccounts } from './accounts/demoAccounts'
import { fakeGoogleSignInRoutes } from './accounts/fakeGoogleSignInRoutes'
import { passwordSignInRoutes } from './accounts/passwordSignInRoutes'
import { profileRoutes } from './accounts/profileRoutes'
import { signUpAndPasswordRoutes } from './accounts/signUpAndPasswordRoutes'
import { startAssistant } from './assistant/startAssistant'
import { Backend, type Settings } from './Backend'
import { callRoutes } from './calls/callRoutes'
import { creditRoutes } from './credits/creditRoutes'
import { fileRoutes } from './files/fileRoutes'
import { gameRoutes } from './games/gameRoutes'
import { contactRoutes } from './groups/contactRoutes'
import { defaultAvatarRoutes } from './groups/defaultAvatarRoutes'
import { createDemoGroups } from './groups/demoGroups'
import { groupFileRoutes } from './groups/groupFileRoutes'
import { groupInfoRoutes } from './groups/groupInfoRoutes'
import { groupMembershipRoutes } from './groups/groupMembershipRoutes'
import { groupSettingRoutes } from './groups/groupSettingRoutes'
import { messageActionRoutes } from './groups/messageActionRoutes'
import { userSearchRoutes } from './groups/userSearchRoutes'
import { planRoutes } from './membership/planRoutes'
import { imSocketRoutes } from './messaging/imSocketRoutes'
import { imTokenRoutes } from './messaging/imTokenRoutes'
import { pushRoutes } from './push/pushRoutes'
import { referralRoutes } from './referrals/referralRoutes'
import { requireKnownHost } from './requireKnownHost'
import type { Store } from './Store'
import { emptyHomePageRoutes } from './settings/emptyHomePageRoutes'
import { fakeFaviconRoutes } from './settings/fakeFaviconRoutes'
import { fakeTelemetryRoutes } from './settings/fakeTelemetryRoutes'
import { locationAndFeatureRoutes } from './settings/locationAndFeatureRoutes'
import { thirdPartySettingsRoutes } from './settings/thirdPartySettingsRoutes'
import { versionCheckRoutes } from './settings/versionCheckRoutes'
import { webPagesRoutes } from './settings/webPagesRoutes'
import { fakeAppStoreRoutes } from './store/fakeAppStoreRoutes'
import { translateResponseMessage } from './translate'

/** New endpoints go into the module for their topic. */
const routeModules: ((backend: Backend) => void)[] = [
  passwordSignInRoutes,
  fakeGoogleSignInRoutes,
  signUpAndPasswordRoutes,
  profileRoutes,
  thirdPartySettingsRoutes,
  locationAndFeatureRoutes,
  emptyHomePageRoutes,
  versionCheckRoutes,
  fakeFaviconRoutes,
  fakeTelemetryRoutes,
  webPagesRoutes,
  fileRoutes,
  imTokenRoutes,
  imSocketRoutes,
  groupInfoRoutes,
  groupMembershipRoutes,
  groupSettingRoutes,
  groupFileRoutes,
  userSearchRoutes,
  messageActionRoutes,
  contactRoutes,
  creditRoutes,
  referralRoutes,
  planRoutes,
  fakeAppStoreRoutes,
  defaultAvatarRoutes,
  startAssistant,
  callRoutes,
  gameRoutes,
  pushRoutes,
]

/** Default limit. File uploads and endpoints with `maxRequestBytes` have their own. */
const maxRequestBytes = 100_000

export function createApp(store: Store, settings: Settings): FastifyInstance {
  const app = fastify({
    bodyLimit: maxRequestBytes,
    forceCloseConnections: true,
    // URLs of generated images describe what the image shows.
    routerOptions: { maxParamLength: 500 },
  })
  const parse = app.getDefaultJsonParser('error', 'error')
  // Removes dangerous keys and deep nesting. Long lists are fine, because `bodyLimit` limits them.
  app.addContentTypeParser('application/json', { parseAs: 'string' }, (request, json, done) =>
    parse(request, json as string, (error, value) =>
      done(error, sanitizeJson(value, Number.POSITIVE_INFINITY)),
    ),
  )
  const backend = new Backend(app, store, settings)
  createDemoAccounts(backend)
  createDemoGroups(backend)

  app.addHook('onRequest', requireKnownHost(settings.publicUrl))
  app.addHook('preSerialization', async ({ headers }, reply, response) => {
    // A response confirms that its changes are on disk. Server errors don't wait, because the disk may be full.
    if (reply.statusCode < 500) await store.flushed()
    return translateResponseMessage(headers['x-user-language'], response)
  })
  app.addHook('onClose', async () => {
    if (!store.isWriteFailing) await store.flushed()
  })
  app.setErrorHandler((error: Error & { statusCode?: number }, request, reply) => {
    const status = error.statusCode ?? 500
    if (status >= 500) console.error(`${request.method} ${request.url} failed:`, error)
    // The app shows `detail` to the user.
    const detail = status >= 500 ? 'Something went wrong on our end. Please try again.' : error.message
    return reply.status(status).send({ success: false, message: detail, detail })
  })
  app.setNotFoundHandler((request, reply) => {
    if (request.url.startsWith('/api/')) console.warn(`No such endpoint: ${request.method} ${request.url}`)
    return reply.status(404).send({ detail: `There is no ${request.method} ${request.url.split('?')[0]}` })
  })
  for (const addRoutes of routeModules) addRoutes(backend)
  return app
}
