import { useState } from 'react'
import { CallFloatingButton } from '../../calls/CallFloatingButton'
import { RtcLogic } from '../../calls/RtcLogic'
import { ApiProvider } from '../../core/ApiProvider'
import { locator } from '../../core/ServiceLocator'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { GroupTaskPage } from './GroupTaskPage'
import { SignedInServices } from './SignedInServices'

/** Does nothing if the session has already ended. */
export const startSignedInServices = () => {
  if (locator.find(ApiProvider).token) locator.put(SignedInServices, () => new SignedInServices())
}

/** The home page of a signed-in user, with the floating button of a voice call. */
export function MainTabPage() {
  // Signing out removes the services, so start them again for the next user.
  const [{ services, calls }] = useState(() => {
    startSignedInServices()
    return { services: locator.maybeFind(SignedInServices), calls: locator.maybeFind(RtcLogic) }
  })
  // The session has ended before the first render, and the page is about to close.
  if (!services) return null
  return (
    <>
      <GroupTaskPage services={services} />
      <CommonErrorWidget>{calls && <CallFloatingButton calls={calls} />}</CommonErrorWidget>
    </>
  )
}
