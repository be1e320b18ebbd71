/** A campaign link asks for a tab of the home page. */
export class SingularDeepLinkEvent {
  constructor(readonly target: 'chat' | 'fun' | 'zorvi') {}
}
