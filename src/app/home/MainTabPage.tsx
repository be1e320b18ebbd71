import { useState } from 'react'
import { CallFloatingButton } from '../../calls/CallFloatingButton'
import { RtcLogic } from '../../calls/RtcLogic'
import { ApiProvider } from '../../core/ApiProvider'
import { locator } from '../../core/ServiceLocator'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { GroupTaskPage } from './GroupTaskPage'
import { SignedInServices } from './SignedInServices'

/** Nothing starts when the session has ended before the page was drawn. */
export const startSignedInServices = () => {
  if (locator.find(ApiProvider).token) locator.put(SignedInServices, () => new SignedInServices())
}

/** What a signed-in person lives on. */
export function MainTabPage() {
  // For each one who signs in: a sign-out takes the services away.
  const [{ services, calls }] = useState(() => {
    startSignedInServices()
    return { services: locator.maybeFind(SignedInServices), calls: locator.maybeFind(RtcLogic) }
  })
  // The session has ended before anything was to be seen: the page is on its way out.
  if (!services) return null
  return (
    <>
      <GroupTaskPage services={services} />
      <CommonErrorWidget>{calls && <CallFloatingButton calls={calls} />}</CommonErrorWidget>
    </>
  )
}
