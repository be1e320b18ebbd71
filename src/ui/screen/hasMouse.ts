/** True on desktops, which also have a hardware keyboard instead of one that covers half the page. */
export const hasMouse = (): boolean => matchMedia('(hover: hover) and (pointer: fine)').matches
