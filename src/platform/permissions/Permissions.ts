export type PermissionKind =
  'notification' | 'microphone' | 'camera' | 'photos' | 'videos' | 'audio' | 'storage'

/** "permanentlyDenied": asking again shows nothing; only the user can change it, in the settings. */
export type PermissionState = 'granted' | 'denied' | 'permanentlyDenied'

export interface Permissions {
  /** Never asks the user. */
  check(kind: PermissionKind): Promise<PermissionState>
  /** Asks when the user has not decided yet; call it from a tap. */
  request(kind: PermissionKind): Promise<PermissionState>
  /** False when the app's settings can't be opened from here: tell the user where they are. */
  openSettings(): Promise<boolean>
}
