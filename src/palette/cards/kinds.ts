// The company names its kinds of art paint here.

/** Two types of texture come in several kinds. */
export const kindsOf: Record<string, Record<string, string>> = {
  SFE01: { 'SFE01-LW01': '流纹', 'SFE01-SW01': '砂纹', 'SFE01-XW01': '细纹' },
  WSN01: { 'WSN01-CS01': '粗砂', 'WSN01-XS01': '细砂' },
}
