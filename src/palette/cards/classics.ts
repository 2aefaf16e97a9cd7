/** The styles of the classic colours. `tones` are sample colours for the button of the style. */
export const classicStyles = [
  { type: 'FSNYF01', name: '法式奶油风', tones: ['f5ead3', 'f3cdb8', 'dccbb3', 'd9a970'] },
  { type: 'JYZRF01', name: '简约自然风', tones: ['f1ece0', 'd9cdb8', 'bcd0d0', '8fa67f'] },
  { type: 'XDQSF01', name: '现代轻奢风', tones: ['f2ebdc', 'd4bd92', '9b9b9d', '27344d'] },
  { type: 'YYZSF01', name: '优雅中式风', tones: ['d6e4ea', '9dc0c4', 'e3b23f', '9d3a44'] },
  { type: 'OMFGF01', name: '欧美复古风', tones: ['c39b3f', 'a4503c', '3f5f4f', '34506e'] },
]
