/** The interface speaks another language; its page has closed by now. */
export class LanguageChangedEvent {}
