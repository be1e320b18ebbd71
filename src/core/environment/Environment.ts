/** The back ends that a development build can talk to. */
export const environments = ['production', 'development', 'gcp', 'preview', 'custom'] as const

export type Environment = (typeof environments)[number]
