// The colours and texts of the member levels.

interface LevelStyle {
  /** The code of the package that the customer gets with this level. */
  package: string
  colour: string
  /** The colour of texts on `colour`. */
  text: string
  /** Tells the customer what this level brings. */
  gift: string
  /**
   * The colours behind and between the benefits of a level with white texts. Without `dark`, the texts are dark on
   * white.
   */
  dark?: { ground: string; line: string }
}

const levelStyles: Record<string, LevelStyle> = {
  普通: { package: 'COMMON', colour: '#8464c4', text: '#fff', gift: '升级到普通会员' },
  银牌: { package: 'SILVER_MEDAL_PACKAGE', colour: '#b62d28', text: '#fff', gift: '升级到银牌会员' },
  金牌: {
    package: 'GOLD_MEDAL_PACKAGE',
    colour: '#cc9933',
    text: '#333',
    gift: '升级到金牌会员，赠送价值2400元',
  },
  钻石: {
    package: 'DIAMOND_PACKAGE',
    colour: '#003399',
    text: '#00ccff',
    gift: '升级到钻石会员，赠送价值3800元',
    dark: { ground: '#0d2269', line: '#003399' },
  },
  铂金: {
    package: 'PLATINUM_PACKAGE',
    colour: '#561a91',
    text: '#cc99cc',
    gift: '升级到铂金会员，获赠价值6000元的升级礼包',
    dark: { ground: '#360069', line: '#996699' },
  },
  黑金: {
    package: 'NIELLP_PACKAGE',
    colour: '#000',
    text: '#cc9933',
    gift: '升级到黑金会员，获赠价值9000元升级礼包',
    dark: { ground: '#333', line: '#1a1a1a' },
  },
}

// An unknown level looks like the lowest one.
export const levelStyle = (name: string) => levelStyles[name] ?? levelStyles.普通!
export const levelStyleOfPackage = (packageCode?: string) =>
  Object.values(levelStyles).find(level => level.package === packageCode) ?? levelStyles.普通!
