import type { PermissionKind, Permissions } from './Permissions'

/** Photos and files need no permission, because the user picks them in a system dialog. */
const permissionNames: Partial<Record<PermissionKind, PermissionName>> = {
  notification: 'notifications',
  microphone: 'microphone' as PermissionName,
  camera: 'camera' as PermissionName,
}

async function promptUser(kind: PermissionKind): Promise<PermissionState> {
  if (kind === 'notification') {
    if (!('Notification' in window)) return 'denied'
    const answer = await Notification.requestPermission()
    return answer === 'default' ? 'prompt' : answer
  }
  try {
    const stream = await navigator.mediaDevices.getUserMedia(
      kind === 'camera' ? { video: true } : { audio: true },
    )
    for (const track of stream.getTracks()) track.stop()
    return 'granted'
  } catch {
    return browserPermissions.check(kind)
  }
}

export const browserPermissions: Permissions = {
  async check(kind) {
    const name = permissionNames[kind]
    if (!name) return 'granted'
    // In an installed app, Safari's `permissions.query` returns "prompt" even after the user has allowed notifications.
    if (kind === 'notification' && globalThis.Notification?.permission === 'granted') return 'granted'
    try {
      return (await navigator.permissions.query({ name })).state
    } catch {
      return 'prompt' // this browser can't query the permission
    }
  },

  async request(kind) {
    const state = await this.check(kind)
    return state === 'prompt' ? promptUser(kind) : state
  },

  openSettings: async () => false,
}
