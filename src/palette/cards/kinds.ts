/**
 * The kinds of art-paint textures, by the code of the texture's type. A type that isn't listed has only one kind. If
 * the company introduces a new kind, add it here.
 */
export const textureKinds: Record<string, Record<string, string>> = {
  SFE01: { 'SFE01-LW01': '流纹', 'SFE01-SW01': '砂纹', 'SFE01-XW01': '细纹' },
  WSN01: { 'WSN01-CS01': '粗砂', 'WSN01-XS01': '细砂' },
}
