// The rows of the daily meeting sheet, in their order. The form, the read-only sheet, the request and the shared text
// are all made from these rows.

export type SheetTab = '销量' | '成交' | '开发' | '收集' | '跟进' | '总结'
export const sheetTabs: SheetTab[] = ['销量', '成交', '开发', '收集', '跟进', '总结']

interface BaseRow {
  code: string
  title?: string
  /** The heading of an item in shared texts. The item contains this row and the next rows, up to the next heading. */
  item?: string
}

/** A row with one or two figures, and perhaps a total. In its labels, `#` stands for the figure. */
export interface MeetingFigureRow extends BaseRow {
  kind: 'figures'
  /** A heading above the title, for several rows together. */
  above?: string
  note?: string
  /** The label of the month's target, or of a plan for the day. Missing if the row has no such figure. */
  first?: string
  second: string
  /** The label of the total so far, or of what is left. The server calculates this figure. */
  running?: string
  /**
   * The total is the number of sales chances that are left. If more chances were used than there were, the server sends
   * a negative number, and 0 is shown.
   */
  endsAtZero?: boolean
  decimals?: number
  /** The first figure is a target. Once set, the target can't be changed for the rest of the month. */
  isTarget?: boolean
  /** The labels for shared texts, where they differ from those on the screen. */
  shared?: { first?: string; second?: string; running?: string }
  /**
   * The day on which the sales chances of this row are followed up. Shared texts only show the sum of all these rows
   * for each day.
   */
  followsUp?: 'today' | 'tomorrow'
}

export interface MeetingTextRow extends BaseRow {
  kind: 'text'
  label?: string
  shared: string
}

export interface MeetingListRow extends BaseRow {
  kind: 'list'
}

export type MeetingRow = MeetingFigureRow | MeetingTextRow | MeetingListRow

export interface MeetingSection {
  title: string
  note?: string
  tab: SheetTab
  rows: MeetingRow[]
}

const figures = (code: string, row: Omit<MeetingFigureRow, 'kind' | 'code'>): MeetingFigureRow => ({
  kind: 'figures',
  code,
  ...row,
})

const results: MeetingSection[] = [
  {
    title: '一、销量',
    tab: '销量',
    rows: [
      figures('MYXL001', {
        first: '月目标（元）',
        second: '当日达成（元）',
        running: '累计达成：#元',
        decimals: 2,
        isTarget: true,
        item: '1.业绩达成（销量）',
      }),
    ],
  },
  {
    title: '二、中高端产品',
    tab: '销量',
    rows: [
      figures('MGXL032', {
        first: '月目标（桶）',
        second: '当日达成（桶）',
        running: '累计达成：#桶',
        decimals: 2,
        isTarget: true,
        item: '2.中高端产品',
      }),
    ],
  },
  {
    title: '三、准VIP客户成交',
    tab: '成交',
    rows: [
      figures('MSXL003', {
        title: '1.设计师客户开发',
        first: '本月首次成交目标（个）',
        second: '当日成交（个）',
        running: '累计达成：#个',
        isTarget: true,
        item: '3.设计师客户开发',
      }),
      figures('SCCJ22', {
        title: '首次成交客户',
        second: '今日首次成交客户成交金额（元）',
        running: '累计成交金额：#元',
        shared: { running: '首次成交客户累计成交金额：#元' },
      }),
      figures('MSXL033', {
        title: '2.设计师客户本月复购',
        note: '（不含本月首次成交客户）',
        first: '月目标（个）',
        second: '当日成交（个）',
        running: '累计达成：#个',
        isTarget: true,
        item: '4.设计师客户本月复购',
      }),
      figures('SJSFGGJ34', {
        title: '本月成交金额',
        second: '今日成交金额（元）',
        running: '累计：#元',
        shared: { running: '本月成交金额：#元' },
      }),
      figures('SJSKHCJRS35', {
        title: '3.设计师客户成交合计（首次 + 复购）',
        second: '当日成交（个）',
        running: '累计达成（个）',
        item: '5.设计师客户成交合计（首次+复购）',
        shared: { second: '当日达成：#个' },
      }),
      figures('SJSKHCJJE36', {
        second: '当日成交（元）',
        running: '累计达成（元）',
        shared: { second: '当日达成：#元' },
      }),
      figures('MVXL019', {
        title: '4.准VIP工长',
        note: '(含技师)',
        first: '月成交目标（个）',
        second: '今日成交（个）',
        running: '累计达成：#个',
        isTarget: true,
        item: '6.准VIP工长（含技师）',
        shared: { second: '当日成交：#个' },
      }),
    ],
  },
]

const work: MeetingSection[] = [
  {
    title: '一、日常电话',
    note: '（60个）',
    tab: '总结',
    rows: [
      figures('MPDH004', { first: '今日计划（个）', second: '今日达成（个）', item: '7.日常电话' }),
      figures('PWDDH26', { second: '补之前未打电话（个）' }),
      figures('YPDJ005', {
        title: '生意机会',
        note: '（生意机会指日常维护的工长/技师）',
        first: '今日新增（个）',
        second: '今日成交（个）',
        running: '截止当前，本年还剩机会：#个',
        endsAtZero: true,
        shared: { running: '生意机会（日常维护的工长/技师）：截止当前，本年还剩余机会#个' },
      }),
    ],
  },
  {
    title: '二、设计师开发',
    tab: '开发',
    rows: [
      figures('MSXX012', {
        title: '1. 信息收集',
        first: '本月目标（个）',
        second: '今日收集（个）',
        running: '累计：#个',
        isTarget: true,
        item: '8.设计师信息收集',
      }),
      { kind: 'text', code: 'MSMRAP1', label: '明日信息收集安排', shared: '明日信息收集安排：' },
      figures('MSLB014', {
        above: '2. 拜访',
        title: '2.1 签约前拜访',
        first: '本月目标（个）',
        second: '今日拜访（个）',
        running: '累计：#个',
        isTarget: true,
        item: '9.设计师签约前拜访：',
      }),
      figures('MSHLB16', {
        title: '2.2 签约后拜访',
        first: '本月目标（个）',
        second: '今日拜访（个）',
        running: '累计：#个',
        isTarget: true,
        item: '10.设计师签约后拜访：',
      }),
      {
        kind: 'text',
        code: 'MSMRAP2',
        title: '2.3 今日拜访情况：',
        label: '遇到的问题：',
        item: '11.今日拜访情况：',
        shared: '遇到的问题：',
      },
      { kind: 'text', code: 'JRBFBZ37', label: '需要帮助：', shared: '需要帮助：' },
      { kind: 'text', code: 'MSHMRAP3', title: '2.4 明日拜访安排：', shared: '明日拜访安排：' },
    ],
  },
  {
    title: '三、合作后设计师生意机会收集',
    tab: '收集',
    rows: [
      figures('HZHSM27', {
        title: '1. 上门拜访',
        first: '今日计划（人）',
        second: '实际拜访（人）',
        item: '12.合作后设计师生意机会收集',
        shared: { first: '今日上门拜访计划：#个', second: '实际拜访：#个' },
      }),
      figures('HZHDH28', {
        title: '2. 电话拜访',
        first: '今日计划（人）',
        second: '实际拜访（人）',
        shared: { first: '今日电话拜访计划：#个', second: '实际拜访：#个' },
      }),
      figures('HZHJRSJ29', {
        title: '3. 本月收集生意机会',
        second: '今日收集（个）',
        running: '累计：#个',
        shared: { running: '本月收集生意机会：累计#个', second: '今日收集#个' },
      }),
    ],
  },
  {
    title: '四、生意机会跟进',
    note: '(含本人所有生意机会)',
    tab: '跟进',
    rows: [
      figures('SSSM006', {
        title: '1. 今日跟进计划 - 设计师',
        first: '上门跟进计划（个）',
        second: '今日成交（个）',
        followsUp: 'today',
        item: '13.生意机会跟进（含本人所有生意机会：设计师+VIP）',
      }),
      figures('SSDH007', { first: '电话跟进计划（个）', second: '今日成交（个）', followsUp: 'today' }),
      figures('SVGD008', {
        title: '2. 今日跟进计划 - 准VIP工长(含技师)',
        first: '工地跟进计划（个）',
        second: '今日成交（个）',
        followsUp: 'today',
      }),
      figures('SVDH009', { first: '电话跟进计划（个）', second: '今日成交（个）', followsUp: 'today' }),
      figures('TSSSD10', {
        title: '3. 明日生意机会跟进计划 - 设计师',
        first: '上门跟进（个）',
        second: '电话跟进（个）',
        followsUp: 'tomorrow',
      }),
      figures('TSVGD11', {
        title: '4. 明日生意机会跟进计划 - 准VIP工长(含技师)',
        first: '工地跟进（个）',
        second: '电话跟进（个）',
        followsUp: 'tomorrow',
      }),
    ],
  },
  {
    title: '五、今日工作总结',
    tab: '总结',
    rows: [{ kind: 'list', code: 'CONCLUSION30', item: '14.今日总结：' }],
  },
  {
    title: '六、明日工作安排',
    tab: '总结',
    rows: [{ kind: 'list', code: 'TOMORROW31', item: '15.明日安排：' }],
  },
]

export const sheetParts = [
  { title: '业绩达成', inForm: '业绩', sections: results },
  { title: '当天工作及第二天工作计划', inForm: '工作', sections: work },
]

export const meetingRows = sheetParts.flatMap(({ sections }) => sections.flatMap(section => section.rows))

/**
 * Returns the sections of a tab in the form. Their `heading` has no number, because the numbers follow the order of the
 * read-only sheet.
 */
export const formSections = (tab: SheetTab) =>
  sheetParts.flatMap(({ inForm, sections }) =>
    sections
      .filter(section => section.tab === tab)
      .map(section => ({ ...section, heading: `${inForm}：${section.title.slice(2)}` })),
  )

export const figureFieldName = ({ code }: MeetingRow, figure: 'first' | 'second') => `${code}-${figure}`

export const hasList = (section: MeetingSection) => section.rows.some(row => row.kind === 'list')

export const maxListItems = 10

const statisticsCaptions: Record<string, string> = {
  '当日达成（桶）': '今日达成（桶）',
  '2.3 今日拜访情况：': '2.3 今日拜访情况',
  '4. 明日生意机会跟进计划 - 准VIP工长(含技师)': '4. 明日生意机会跟进机会 - 准VIP工长(含技师)',
}

const statisticsCaption = (caption: string) => statisticsCaptions[caption] ?? caption

/**
 * Returns the section with the captions of statistics and of other people's sheets. They differ a little from those of
 * the form.
 */
export const withStatisticsCaptions = (section: MeetingSection): MeetingSection => ({
  ...section,
  rows: section.rows.map(row => ({
    ...row,
    title: row.title && statisticsCaption(row.title),
    ...(row.kind === 'figures' && { second: statisticsCaption(row.second) }),
  })),
})
