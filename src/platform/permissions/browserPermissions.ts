import type { PermissionKind, PermissionState, Permissions } from './Permissions'

const states = {
  granted: 'granted',
  denied: 'permanentlyDenied',
  prompt: 'denied',
  default: 'denied',
} as const

/** Photos and files need no permission, because the user picks them in a system dialog. */
const permissionNames: Partial<Record<PermissionKind, PermissionName>> = {
  notification: 'notifications',
  microphone: 'microphone' as PermissionName,
  camera: 'camera' as PermissionName,
}

async function promptUser(kind: PermissionKind): Promise<PermissionState> {
  if (kind === 'notification') {
    return 'Notification' in window ? states[await Notification.requestPermission()] : 'permanentlyDenied'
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
      return states[(await navigator.permissions.query({ name })).state]
    } catch {
      return 'denied' // this browser can't query the permission
    }
  },

  async request(kind) {
    const state = await this.check(kind)
    return state === 'denied' ? promptUser(kind) : state
  },

  openSettings: async () => false,
}
