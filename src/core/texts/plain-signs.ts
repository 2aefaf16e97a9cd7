// This function has a file of its own, because the home page needs it without the rest of `text.ts`.

/**
 * Turns the full-width characters of a Chinese keyboard into normal ones: "１２．５" becomes "12.5". All others stay, such
 * as "m²", "。" and "￥".
 */
export const withPlainSigns = (text: string) =>
  text.replace(/[\uFF01-\uFF5E]/g, sign => String.fromCharCode(sign.charCodeAt(0) - 0xfee0))
