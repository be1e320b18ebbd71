/** The user has found the page with their own code: nobody needs to point at it any more. */
export class HideQRGuideEvent {}
