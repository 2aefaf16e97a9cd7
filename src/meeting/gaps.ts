import { figureFieldName, sheetParts } from './rows'
import type { Sheet } from './sheet'

// The messages of the older page for figures that are missing. Some rows have no first figure.

const missingFigureTexts: Record<string, [first: string | undefined, second: string]> = {
  MYXL001: ['请输入本月销量目标！', '请输入今日达成销量！'],
  MGXL032: ['请输入本月中高端产品目标桶数！', '请输入今日中高端产品达成桶数！'],
  MSXL003: ['请输入本月设计师客户首次成交目标人数！', '请输入今日设计师客户首次成交人数！'],
  SCCJ22: [undefined, '请输入今日首次成交客户成交金额！'],
  MSXL033: ['请输入本月设计师客户复购目标数！', '请输入今日设计师客户达成数量！'],
  SJSFGGJ34: [undefined, '请输入今日成交金额！'],
  SJSKHCJRS35: [undefined, '请输入今日成交人数！'],
  SJSKHCJJE36: [undefined, '请输入今日成交金额！'],
  MVXL019: ['请输入本月准VIP工长成交目标数量！', '请输入今日准VIP工长成交数量！'],
  MPDH004: ['请输入今日计划目标数量！', '请输入今日达成数量！'],
  PWDDH26: [undefined, '请输入补之前未打电话数量！'],
  YPDJ005: ['请输入今日新增生意机会数量！', '请输入今日成交生意机会数量！'],
  MSXX012: ['请输入本月信息收集目标数量！', '请输入今日信息收集数量！'],
  MSLB014: ['请输入本月签约前拜访目标数量！', '请输入今日拜访数量！'],
  MSHLB16: ['请输入本月签约后拜访目标数量！', '请输入今日拜访数量！'],
  HZHSM27: ['请输入合作后今日上门拜访计划数量！', '请输入合作后今日实际拜访数量！'],
  HZHDH28: ['请输入合作后今日电话拜访计划数量！', '请输入合作后今日实际拜访数量！'],
  HZHJRSJ29: [undefined, '请输入今日收集机会数量！'],
  SSSM006: ['请输入今日计划上门跟进数量！', '请输入今日成交数量！'],
  SSDH007: ['请输入今日计划电话跟进数量！', '请输入今日成交数量！'],
  SVGD008: ['请输入今日计划工地跟进数量！', '请输入今日成交数量！'],
  SVDH009: ['请输入今日电话跟进数量！', '请输入今日成交数量！'],
  TSSSD10: ['请输入明日计划上门跟进数量！', '请输入明日计划电话跟进数量！'],
  TSVGD11: ['请输入明日计划工地跟进数量！', '请输入明日计划电话跟进数量！'],
}

/** Returns the first figure that is missing: its message, its tab and the name of its field. */
export function findMissingFigure(sheet: Sheet) {
  for (const { tab, rows } of sheetParts.flatMap(({ sections }) => sections))
    for (const row of rows)
      for (const [index, figure] of (['first', 'second'] as const).entries()) {
        const message = missingFigureTexts[row.code]?.[index]
        if (message && !sheet[row.code]![figure]) return { message, tab, field: figureFieldName(row, figure) }
      }
}
