export interface ShareContent {
  title?: string
  text?: string
  url?: string
  files?: File[]
}

/** Handing something to another app. */
export interface Share {
  /** False where the phone offers no choice of apps for it. */
  canShare(shared: ShareContent): boolean
  /** Lets the user choose the app; false when they changed their mind or the phone has no such choice. */
  openShareSheet(shared: ShareContent): Promise<boolean>
  /** Opens this app with the text, ready to send; false when it can't be opened. */
  shareToApp(app: 'whatsapp' | 'x', shared: { text: string; url?: string }): boolean
}
