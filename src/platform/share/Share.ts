export interface ShareContent {
  title?: string
  text?: string
  url?: string
  files?: File[]
}

/** Shares content with other apps. */
export interface Share {
  /** False if the device has no share sheet for this content. */
  canShare(content: ShareContent): boolean
  /** Resolves to false if the user cancels, or if the device has no share sheet for this content. */
  openShareSheet(content: ShareContent): Promise<boolean>
  /** Opens the app with a prefilled message. Returns false if it can't be opened. */
  shareToApp(app: 'whatsapp' | 'x', content: { text: string; url?: string }): boolean
}
