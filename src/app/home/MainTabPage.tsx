import { useEffect, useState } from 'react'
import { GroupTaskPage } from './GroupTaskPage'
import { registerMainTab, startMainTab } from './startMainTab'

/** What a signed-in person lives on. */
export function MainTabPage() {
  useState(registerMainTab)
  useEffect(startMainTab, [])
  return <GroupTaskPage />
}
