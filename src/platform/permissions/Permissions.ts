export type PermissionKind =
  'notification' | 'microphone' | 'camera' | 'photos' | 'videos' | 'audio' | 'storage'

export interface Permissions {
  /**
   * Never prompts the user. After "denied", the browser won't prompt either: only the user can change that, in the
   * settings.
   */
  check(kind: PermissionKind): Promise<PermissionState>
  /** Prompts the user if they haven't decided yet. Call it in a tap handler. */
  request(kind: PermissionKind): Promise<PermissionState>
  /** Resolves to false if a web page can't open the settings. Tell the user where to find them. */
  openSettings(): Promise<boolean>
}
