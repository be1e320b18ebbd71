/** With a mouse, and so with a keyboard that covers nothing. */
export const hasMouse = (): boolean => matchMedia('(hover: hover) and (pointer: fine)').matches
