import { eventBus } from '../../core/EventBus'
import { SingularDeepLinkEvent } from '../../core/events/SingularDeepLinkEvent'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { navigator } from '../../core/navigator/Navigator'
import { pathOf } from './pathOf'

const targets = ['chat', 'fun', 'zorvi'] as const
/** The user sees the home page before it turns to another tab. */
const pause = 1500

/** Links of campaigns: they lead to a tab of the home page. */
export async function followSingular(link: string): Promise<void> {
  navigator.popToFirst()
  await new Promise((resolve) => setTimeout(resolve, pause))
  const path = pathOf(link)
  const target = targets.find((name) => path === `/${name}`)
  if (target) eventBus.fire(new SingularDeepLinkEvent(target))
  else inAppLogUtil.logWarning(`The link of a campaign leads to an unknown place: ${path}`)
}
