/** What the "plus" of a composer offers. */
export type MessageInputChooseType = 'game' | 'camera' | 'photos' | 'template' | 'share' | 'character'
