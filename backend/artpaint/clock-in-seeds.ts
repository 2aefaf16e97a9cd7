/*
 * Makes up what workers would have filed at the site, derived from the dispatch records of an
 * order. Each record's kind picks a function from a table, which returns a few entries with a
 * kind, picture labels and remarks. `exampleClockIns` then adds the time, the worker and the
 * place, and turns labels into picture addresses. Kinds that aren't in the table add nothing.
 */
import type { DispatchKind, DispatchRecord } from '../../src/artpaint/order'
import { drawingUrl } from '../drawings'
import { dayText, type World } from '../world'
import type { ArtOrder, WorkerClockIn } from './order'

// Example clock-ins and reports of workers at the site of an art-paint order.

type ExampleEntry = [kind: string, pictures: string[], remarks: string | object]

/** What workers send from the site, for each kind of record of their work. The newest first. */
const entriesByRecordKind: Partial<Record<DispatchKind, (record: DispatchRecord) => ExampleEntry[]>> = {
  DISTRIBUTION: () => [['日常上门', ['单元门'], '已联系业主']],
  // Reports carry an object as remarks, which is sent as JSON text, while plain clock-ins carry a
  // string. The record must have its baseInspectTime here.
  BASIC_INSPECTION: ({ baseInspectTime, constructorNames: worker }) => [
    [
      '基检报告',
      ['基检单'],
      {
        baseDate: dayText(baseInspectTime!),
        worker,
        opinion: '阴角开裂，请先修补',
        remarkList: [{ name: '客厅' }, { name: '厨房', status: '1' }, { name: '阳台', status: '1' }],
        inspectionImgUrl: [picture('阴角'), picture('湿度')].join(),
      },
    ],
    ['每日打卡', ['入户', '客厅', '主卧', '工具'], ''],
  ],
  DISPATCHED_WORKER: ({ constructTime, constructorNames, constructorPhones }) => [
    ['遮蔽保护', ['地面', '开关'], ''],
    [
      '交付通知书',
      ['通知书'],
      {
        baseDate: dayText(constructTime!),
        foremanName: constructorNames,
        foremanPhone: constructorPhones,
        craftDesc: '批刮两遍，收光',
        detailDesc: '与木饰面交界处留缝',
      },
    ],
  ],
  CONSTRUCTION: ({ constructTime, finish, constructorNames: worker }) => [
    ['修补确认', ['修补前', '修补后'], '墙角已修补'],
    [
      '完工验收',
      ['验收单', '合影'],
      {
        doneDate: dayText(constructTime!),
        checkDate: dayText(finish!),
        infoList: [
          { title: '免费维修说明', desc: '两年内免费维修' },
          { title: '其它', desc: '业主满意' },
        ],
      },
    ],
    ['现场巡检', ['巡检'], { worker, opinion: '无', remarkListDesc: '现场整洁' }],
    ['每日打卡', ['大面', '细节'], '面层已完成'],
  ],
}

/**
 * The table above refers to this constant before it is defined. That works because its entries are
 * functions, which run only after the module has loaded.
 */
const picture = (text: string) => drawingUrl('board', '9fb4c0', text)

/** Returns the example clock-ins and reports of an order. Work that has not begun has none. */
export const exampleClockIns = (world: World, { records, site }: ArtOrder) =>
  records.flatMap(record => {
    const { fwDispatchType, constructorNames: name, constructorPhones: mobile } = record
    // The start of the work goes before the day of the inspection. A record with neither gets 0,
    // which counts as begun.
    const signinTime = record.constructTime ?? record.baseInspectTime ?? 0
    const filed =
      signinTime > world.now().getTime() ? [] : (entriesByRecordKind[fwDispatchType]?.(record) ?? [])
    // All entries of one record share its time, so their order comes from the records and the
    // table, not from sorting by signinTime.
    return filed.map(([workStatus, pictures, remarks]): WorkerClockIn => ({
      workStatus,
      signinTime,
      name,
      mobile,
      signinPosition: [site.deliveryCity, site.deliveryCounty, site.residenceName].join(''),
      remarks: typeof remarks === 'string' ? remarks : JSON.stringify(remarks),
      signinImgUrl: pictures.map(picture).join(),
    }))
  })
