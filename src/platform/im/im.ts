import type { ImClient } from './ImClient'
import { WebImClient } from './WebImClient'

/** The app's messaging client. It does nothing until `init`. */
export const im: ImClient = new WebImClient()
