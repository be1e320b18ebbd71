import { useState } from 'react'
import { locator } from '../../core/ServiceLocator'
import { GroupTaskPage } from './GroupTaskPage'
import { SignedInServices } from './SignedInServices'

export const startServices = () => locator.put(SignedInServices, () => new SignedInServices())

/** What a signed-in person lives on. */
export function MainTabPage() {
  // For each one who signs in: a sign-out takes the services away.
  useState(startServices)
  return <GroupTaskPage />
}
