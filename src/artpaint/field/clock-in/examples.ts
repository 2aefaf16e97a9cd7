/**
 * Describes one group of example photos; `photoExamples` lists the groups in working order, with
 * the sample documents last. The order of the entries counts, not the file names: 3-6 stands
 * before 3-4, and 2-5 and 2-6 do not occur. The five photos of 施工中 share one caption, so their
 * pairs are built from the names.
 */
interface Step {
  title: string
  /**
   * The file is a bare name without folder or extension. Its first digit is the position of the
   * step, as in 3-6 for the third.
   */
  photos: [file: string, caption: string][]
  /** Whether the photos show documents. Larger photos keep their text readable. */
  areLarge?: boolean
}

/** Examples of good photos for each step of the work. */
export const photoExamples: Step[] = [
  {
    title: '每日进入小区',
    photos: [
      ['1-1', '单元门（选择）'],
      ['1-2', '入户（选择）'],
    ],
  },
  {
    title: '基检',
    photos: [
      ['2-1', '基检不合格问题照片'],
      ['2-2', '基检不合格问题照片'],
      ['2-3', '仪器检测照片（湿度、测距）'],
      ['2-4', '施工区域照片'],
      ['2-7', '异形区域照片'],
    ],
  },
  {
    title: '进场保护和物料摆放',
    photos: [
      ['3-1', '施工前保护'],
      ['3-2', '开关面板保护'],
      ['3-3', '分色区域保护'],
      ['3-6', '地面遮蔽保护'],
      ['3-4', '其他保护'],
      ['3-5', '施工物料摆放'],
    ],
  },
  {
    title: '施工中',
    photos: ['4-1', '4-2', '4-3', '4-4', '4-5'].map(file => [file, '施工过程中照片']),
  },
  {
    title: '施工完成',
    photos: [
      ['5-1', '大面积照片'],
      ['5-2', '大面积照片'],
      ['5-3', '大面积照片'],
      ['5-4', '细节照片'],
      ['5-5', '细节照片'],
      ['5-6', '细节照片'],
    ],
  },
  {
    title: '单据范本',
    areLarge: true,
    photos: [
      ['6-1', '基检单（基检合格）范本'],
      ['6-2', '基检单（不合格）范本'],
      ['6-3', '完工验收单（合格）范本'],
      ['6-4', '完工验收单（不合格）范本'],
    ],
  },
]
