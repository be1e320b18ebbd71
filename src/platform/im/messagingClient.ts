import type { ImClient } from './ImClient'
import { WebImClient } from './WebImClient'

/** The app's messaging client. Does nothing until `init` is called. */
export const messagingClient: ImClient = new WebImClient()
