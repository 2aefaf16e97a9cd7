/**
 * The kinds of art-paint textures, by the code of the texture's type. Other types have only one kind. A new kind must
 * be added here.
 */
export const textureKinds: Record<string, Record<string, string>> = {
  SFE01: { 'SFE01-LW01': '流纹', 'SFE01-SW01': '砂纹', 'SFE01-XW01': '细纹' },
  WSN01: { 'WSN01-CS01': '粗砂', 'WSN01-XS01': '细砂' },
}
