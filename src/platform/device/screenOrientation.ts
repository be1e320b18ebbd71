interface Lockable {
  lock?(orientation: 'any' | 'portrait'): Promise<void>
}

/** An installed app may decide how the screen turns; elsewhere the phone does, and this changes nothing. */
export const screenOrientation = {
  allowRotation: () => lockOrientation('any'),
  lockPortrait: () => lockOrientation('portrait'),
}

function lockOrientation(orientation: 'any' | 'portrait'): void {
  ;(screen.orientation as Lockable | undefined)?.lock?.(orientation).catch(() => {})
}
