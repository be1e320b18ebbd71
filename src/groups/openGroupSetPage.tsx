/*
 * Pushes a page whose component is fetched by a dynamic import on first render, so that importing
 * this opener doesn't load the settings code too.
 */
import { lazy } from 'react'
import { navigator } from '../core/navigator/Navigator'

const GroupSetPage = lazy(() =>
  import('./settings/GroupSetPage').then((module) => ({ default: module.GroupSetPage })),
)

/** A group's settings; resolves when they are closed. */
export function openGroupSetPage(imGroupId: string, groupName: string): Promise<void> {
  return navigator.push({
    name: '/GroupSetPage',
    kind: 'page',
    render: () => <GroupSetPage imGroupId={imGroupId} groupName={groupName} />,
  })
}
