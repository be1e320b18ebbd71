/** The user has found the page with their QR code, so the guide that points to it is no longer needed. */
export class HideQRGuideEvent {}
