import fastify, { type FastifyInstance } from 'fastify'
import { withinMeasure } from '../src/core/json/withinMeasure'
import { googleSignInRoutes } from './accounts/googleSignIn'
import { profileRoutes } from './accounts/profile'
import { addReadyAccounts } from './accounts/readyAccounts'
import { registrationRoutes } from './accounts/registration'
import { signInRoutes } from './accounts/signIn'
import { assistantRoutes } from './assistant/assistantRoutes'
import { atOwnName } from './atOwnName'
import { Backend, type Settings } from './Backend'
import { callRoutes } from './calls/callRoutes'
import { creditRoutes } from './credits/creditRoutes'
import { fileRoutes } from './files/fileRoutes'
import { gameRoutes } from './games/gameRoutes'
import { groupFileRoutes } from './groups/groupFileRoutes'
import { groupRoutes } from './groups/groupRoutes'
import { groupSettingRoutes } from './groups/groupSettingRoutes'
import { memberRoutes } from './groups/memberRoutes'
import { messageRoutes } from './groups/messageRoutes'
import { peopleRoutes } from './groups/peopleRoutes'
import { pictureRoutes } from './groups/pictureRoutes'
import { addReadyGroups } from './groups/readyGroups'
import { relationshipRoutes } from './groups/relationshipRoutes'
import { inLanguage } from './inLanguage'
import { planRoutes } from './membership/planRoutes'
import { credentialRoutes } from './messaging/credentialRoutes'
import { socketRoutes } from './messaging/socket'
import { pushRoutes } from './push/pushRoutes'
import { referralRoutes } from './referrals/referralRoutes'
import type { Store } from './Store'
import { eventsRoutes } from './settings/events'
import { faviconRoutes } from './settings/favicons'
import { homePageRoutes } from './settings/homePage'
import { personSettingsRoutes } from './settings/personSettings'
import { securityParameterRoutes } from './settings/securityParameter'
import { versionCheckRoutes } from './settings/versionCheck'
import { webPagesRoutes } from './settings/webPages'
import { storeRoutes } from './store/storeRoutes'

/** Every part of the back end, each with its routes. A new endpoint goes into the part that it belongs to. */
const parts: ((backend: Backend) => void)[] = [
  signInRoutes,
  googleSignInRoutes,
  registrationRoutes,
  profileRoutes,
  securityParameterRoutes,
  personSettingsRoutes,
  homePageRoutes,
  versionCheckRoutes,
  faviconRoutes,
  eventsRoutes,
  webPagesRoutes,
  fileRoutes,
  credentialRoutes,
  socketRoutes,
  groupRoutes,
  memberRoutes,
  groupSettingRoutes,
  groupFileRoutes,
  peopleRoutes,
  messageRoutes,
  relationshipRoutes,
  creditRoutes,
  referralRoutes,
  planRoutes,
  storeRoutes,
  pictureRoutes,
  assistantRoutes,
  callRoutes,
  gameRoutes,
  pushRoutes,
]

/** In bytes. Files aren't meant, and some calls say otherwise. */
const largestRequest = 100_000

export function createApp(store: Store, settings: Settings): FastifyInstance {
  const app = fastify({
    bodyLimit: largestRequest,
    forceCloseConnections: true,
    // The address of a picture says what it shows.
    routerOptions: { maxParamLength: 500 },
  })
  const parse = app.getDefaultJsonParser('error', 'error')
  // Their lists are as long as the requests let them be.
  app.addContentTypeParser('application/json', { parseAs: 'string' }, (request, text, done) =>
    parse(request, text as string, (error, body) =>
      done(error, withinMeasure(body, Number.POSITIVE_INFINITY)),
    ),
  )
  const backend = new Backend(app, store, settings)
  addReadyAccounts(backend)
  addReadyGroups(backend)

  app.addHook('onRequest', atOwnName(settings.address))
  app.addHook('preSerialization', async ({ headers }, reply, answer) => {
    if (reply.statusCode < 500) await store.written()
    return inLanguage(headers['x-user-language'], answer)
  })
  app.addHook('onClose', async () => {
    if (!store.isStuck) await store.written()
  })
  app.setErrorHandler((error: Error & { statusCode?: number }, request, reply) => {
    const status = error.statusCode ?? 500
    if (status >= 500) console.error(`${request.method} ${request.url} failed:`, error)
    // The app shows "detail" to the person at the phone.
    const detail = status >= 500 ? 'Something went wrong on our end. Please try again.' : error.message
    return reply.status(status).send({ success: false, message: detail, detail })
  })
  app.setNotFoundHandler((request, reply) => {
    if (request.url.startsWith('/api/')) console.warn(`No such endpoint: ${request.method} ${request.url}`)
    return reply.status(404).send({ detail: `There is no ${request.method} ${request.url.split('?')[0]}` })
  })
  for (const addRoutes of parts) addRoutes(backend)
  return app
}
