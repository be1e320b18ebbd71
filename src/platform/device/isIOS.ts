/** An iPhone or iPad: a finger that is held brings up a menu of its own only there. */
export const isIOS = (): boolean => globalThis.CSS?.supports?.('-webkit-touch-callout', 'none') ?? false
