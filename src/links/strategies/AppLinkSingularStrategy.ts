import { eventBus } from '../../core/EventBus'
import { SingularDeepLinkEvent } from '../../core/events/SingularDeepLinkEvent'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { navigator } from '../../core/navigator/Navigator'
import { linkPath } from './linkPath'

const campaignTargets = ['chat', 'fun', 'zorvi'] as const
/** Lets the user see the home page before it switches to another tab, in ms. */
const tabSwitchDelay = 1500

/** Campaign links open a tab of the home page. */
export async function followCampaignLink(link: string): Promise<void> {
  navigator.popToFirst()
  await new Promise((resolve) => setTimeout(resolve, tabSwitchDelay))
  const path = linkPath(link)
  const target = campaignTargets.find((name) => path === `/${name}`)
  if (target) eventBus.fire(new SingularDeepLinkEvent(target))
  else inAppLogUtil.logWarning(`Unknown target of a campaign link: ${path}`)
}
