/** The colours of the swatch book, by category and then by group. */
export const swatchBook: Record<string, Record<string, { name: string; colour: string }[]>> = {
  纯色: {
    纯浅色彩: [
      { name: '印度象牙白', colour: '#fff8e5' },
      { name: '波尔多浅红', colour: '#fee8ea' },
      { name: '哥伦比亚绿', colour: '#f9ffe3' },
      { name: '加州阳光', colour: '#fff4d6' },
      { name: '北极雪', colour: '#f7fcff' },
      { name: '奥地利水晶紫', colour: '#f4d2e0' },
      { name: '雅典白', colour: '#ffffff' },
      { name: '爱琴蓝', colour: '#c7e2f5' },
    ],
  },
}
