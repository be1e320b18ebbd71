/** Teen mode has been switched on or off. */
export class TeenModeEvent {
  constructor(readonly isOpen: boolean) {}
}
