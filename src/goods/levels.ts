const colours: Record<string, string> = { 畅享: '#2f8f6b', 尊享: '#a8843b', 单效果: '#3f6fb5' }

/** The level of art-paint goods. */
export const levelBadge = (level: string) => ({ text: level, colour: colours[level] ?? '#8a6bb0' })
