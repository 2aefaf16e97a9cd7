// By itself: the home needs it, and nothing else of what cleans texts.

/** The signs of a Chinese keyboard's full-width mode as plain ones: "１２．５" is "12.5". All else stays: "m²", "。", "￥". */
export const withPlainSigns = (text: string) =>
  text.replace(/[\uFF01-\uFF5E]/g, sign => String.fromCharCode(sign.charCodeAt(0) - 0xfee0))
