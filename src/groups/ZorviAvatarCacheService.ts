const pictures = new Map<string, string>()

/** The pictures that the user has just given the assistant, by group: they show before the network has them. */
export const ZorviAvatarCacheService = {
  /** `file` is an id of `localFiles`. */
  saveLocalAvatarPath(imGroupId: string, file: string): void {
    if (imGroupId && file) pictures.set(imGroupId, file)
  },

  getLocalAvatarPath: (imGroupId: string): string | undefined => pictures.get(imGroupId),
}
