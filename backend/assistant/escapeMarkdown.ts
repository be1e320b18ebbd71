/** Escapes all punctuation, so that names and quotes in the assistant's answers are shown as they are. */
export const escapeMarkdown = (text: string) => text.replace(/[!-/:-@[-`{-~]/g, '\\$&')
