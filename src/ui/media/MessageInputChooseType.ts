/** The options in the composer's attachment menu. */
export type MessageInputChooseType = 'game' | 'camera' | 'photos' | 'template' | 'share' | 'character'
