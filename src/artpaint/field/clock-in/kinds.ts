// What workers clock in for. The server identifies each kind by its title.

export interface ClockInKind {
  title: string
  /** What the photos have to show. */
  photos?: string
}

export const dailyClockIn: ClockInKind = { title: '每日打卡' }

/**
 * The steps of the work. Clock-ins for single steps are switched off: see `stepClockIns` and `trackedClockIn` in
 * `src/core/app/hidden.ts`.
 */
export const workSteps: ClockInKind[] = [
  { title: '日常上门', photos: '施工环境' },
  { title: '遮蔽保护', photos: '施工前环境、施工后环境' },
  { title: '材料验收', photos: '材料' },
  { title: '基检', photos: '墙、周围环境、基检完成单' },
  { title: '施工', photos: '施工前环境、施工后环境' },
  { title: '完工', photos: '按房间、效果、墙、水电表箱、窗户' },
  { title: '自检', photos: '自检单' },
  { title: '验收', photos: '已签收的验收单' },
]

/** The kinds of records that users see: daily clock-ins, and reports from the service mini program. */
export const recordedKinds = [
  dailyClockIn.title,
  '基检报告',
  '完工验收',
  '修补确认',
  '现场巡检',
  '交付通知书',
]

const colours: Partial<Record<string, string>> = {
  每日打卡: '#8a6de9',
  基检报告: '#007aff',
  完工验收: '#17b978',
  完工验收单: '#17b978',
  修补确认: '#6a2c70',
  现场巡检: '#6a2c70',
  巡检: '#6a2c70',
  交付通知书: '#dd524d',
  日常上门: '#f0ad4e',
  遮蔽保护: '#00adb5',
  材料验收: '#708090',
  基检: '#b62d29',
  施工: '#f090fe',
  完工: '#6a5acd',
  自检: '#b0c4de',
  验收: '#4682b4',
}

const codes: Partial<Record<string, string>> = { 1: '签到打卡', 2: '打卡', 3: '打卡', 4: '打卡' }

/** Returns the text and the colour of a record's badge. Older records have a code in place of the title. */
export const clockInBadge = (kind = '') => ({
  text: codes[kind] ?? (kind || '其他'),
  colour: colours[kind] ?? '#0091ff',
})
