export interface Shared {
  title?: string
  text?: string
  url?: string
  files?: File[]
}

/** Handing something to another app. */
export interface Share {
  /** False where the phone offers no choice of apps for it. */
  canShare(shared: Shared): boolean
  /** Lets the user choose the app; false when they changed their mind or the phone has no such choice. */
  withAnyApp(shared: Shared): Promise<boolean>
  /** Opens this app with the text, ready to send; false when it can't be opened. */
  withApp(app: 'whatsapp' | 'x', shared: { text: string; url?: string }): boolean
}
