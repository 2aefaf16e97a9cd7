/*
 * Lists the packages of goods that a city offers for the steps of building work, and the goods in
 * one package. The first route returns the ids that the second takes as `processId`. A package
 * names only types of goods, so its contents follow the catalogue.
 */
import { catalogue, type GoodsType } from '../company/catalogue'
import { findById, type Area } from '../world'
import { listedGoods } from './goods'

/** The goods for each step of the building work, and the ids of the cities that offer them. */
const packages: { id: number; processName: string; cities: string[]; types: GoodsType[] }[] = [
  { id: 1, processName: '墙面基层处理', cities: ['1', '2'], types: ['界面剂', '找平石膏', '面层腻子'] },
  { id: 2, processName: '墙面涂装', cities: ['1', '2'], types: ['底漆', '净味漆', '辅料工具'] },
  { id: 3, processName: '水电改造', cities: ['1'], types: ['给水管', '给水管件', '电源线', '网线'] },
  { id: 4, processName: '瓷砖铺贴', cities: ['1'], types: ['瓷砖胶', '水泥砂浆', '美缝剂'] },
  { id: 5, processName: '吊顶隔墙', cities: ['1'], types: ['石膏板', '龙骨', '钉胶'] },
]

export const main: Area = server => {
  server.route('/app/process/list', { fields: ['cityId'] }, ({ fields: { cityId = '' } }) => {
    // City ids are compared as strings: '2' gets packages 1 and 2, and a missing id gets an empty
    // list.
    const offered = packages.filter(({ cities }) => cities.includes(cityId))
    return offered.map(({ id, processName }) => ({ id, processName }))
  })

  const fields = ['userId', 'identityType', 'processId']
  server.route('/app/process/processGoods/list', { fields }, call => {
    const { types } = findById(packages, call.fields.processId, '工序包不存在')
    // Goods with another status than 1 are left out, even if their type belongs to the package.
    const goods = catalogue(call.world).filter(({ type, status }) => status === 1 && types.includes(type))
    return listedGoods(call, goods)
  })
}
