interface Lockable {
  lock?(orientation: 'any' | 'portrait'): Promise<void>
}

/** Controls screen rotation in the installed app. Has no effect in a browser tab. */
export const screenOrientation = {
  allowRotation: () => lockOrientation('any'),
  lockPortrait: () => lockOrientation('portrait'),
}

function lockOrientation(orientation: 'any' | 'portrait'): void {
  ;(screen.orientation as Lockable | undefined)?.lock?.(orientation).catch(() => {})
}
