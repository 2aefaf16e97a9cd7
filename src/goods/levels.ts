/**
 * Pairs a goods level with its badge colour, or a default.
 */
const colours: Record<string, string> = { 畅享: '#2b8463', 尊享: '#907132', 单效果: '#3f6fb5' }

export const levelBadge = (level: string) => ({ text: level, colour: colours[level] ?? '#8768ac' })
