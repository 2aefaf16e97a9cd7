/*
 * Holds the craftsmen and their projects as fixed data, built when the module loads. Projects are
 * listed once in a common table, and each craftsman picks some of them by id, so two craftsmen can
 * share the same project objects. The addresses of pictures are derived from the numbers of the
 * craftsmen and the ids of the projects.
 */
import { settings } from '@/core/app/settings'
import type { Craftsman, CraftsmanProject } from './craftsman'

const pictures = `${settings.storageUrl}/app/images`

/**
 * The id does two jobs: it identifies the article on the content server and names the picture, so
 * project 21 uses `projectThumb/21.jpg`. Changing an id therefore changes both.
 */
const project = (
  id: string,
  address: string,
  craft: string,
  materialType: string,
  area: string,
  goodsName: string,
): CraftsmanProject => ({
  id,
  date: '',
  address,
  craft,
  materialType,
  area,
  goodsName,
  picList: [`${pictures}/projectThumb/${id}.jpg`],
})

const clear = 'Harlund水性木器清漆'
const white = 'Harlund水性木器白漆'
const oil = 'Harlund油性木器漆'

/**
 * The order counts: `craftsman` keeps it in `caseList`, and a project's page is opened by its
 * index there. Some materials are empty texts.
 */
const projects = [
  project('21', '云锦花园', '开放漆', '水曲柳', '180', clear),
  project('22', '听松别墅', '擦色做旧', '橡木', '460', `${clear}、Harlund水性擦色剂`),
  project('23', '锦里茶楼', '封闭漆', '松木', '320', clear),
  project('24', '青禾幼儿园', '混油', '密度板', '950', white),
  project('25', '半岛云邸', '高光漆', '黑胡桃', '260', oil),
  project('26', '江安雅居', '混油', '多层板', '96', white),
  project('27', '天府书店', '开放漆', '白蜡木', '410', clear),
  project('28', '银杏庭院', '封闭漆', '橡木', '150', oil),
  project('29', '麓湖小院', '擦色做旧', '老榆木', '88', clear),
  project('30', '城南办公楼', '混油', '密度板', '3000', white),
  project('31', '桂溪名苑', '开放漆', '水曲柳', '135', clear),
  project('32', '东坡酒店大堂', '高光漆', '桃花芯', '1200', oil),
  project('33', '浣花里', '封闭漆', '', '75', clear),
  project('34', '三圣乡民宿', '碳化木涂装', '杉木', '540', `${clear}、Harlund户外木油`),
  project('35', '梧桐公馆', '混油', '多层板', '210', white),
  project('36', '光华小区', '旧门翻新', '', '18', white),
  project('37', '西岭山庄', '碳化木涂装', '杉木', '680', 'Harlund户外木油'),
  project('38', '南湖国际', '开放漆', '白蜡木', '165', clear),
  project('47', '双流学府', '混油', '密度板', '1500', white),
  project('48', '青城书院', '仿古漆', '老榆木', '360', oil),
]

/**
 * `number` names the portrait and the certificate and gives the end of the phone number, so it
 * must be unique. Added to 10, it gives two digits: 11 for craftsman 1 and 21 for craftsman 11.
 */
function craftsman(
  number: number,
  name: string,
  [storeName, sellerName]: [string, string],
  workYears: string,
  goodAtCraft: string,
  goodAtType: string,
  ids: string[],
): Craftsman {
  // Filtering the table gives the projects in the table's order, not in that of `ids`. An id that
  // isn't in the table is dropped without an error, and a repeated id has no effect.
  const caseList = projects.filter(({ id }) => ids.includes(id))
  // `caseThumbList` runs parallel to `caseList` as long as every project has a picture. A project
  // with an empty `picList` would add no thumbnail, and the later ones would move up by one.
  return {
    name,
    portrait: `${pictures}/portrait/${number}.jpg`,
    storeName,
    sellerName,
    storePhone: `028-800000${10 + number}`,
    leveling: 'VIP',
    workYears,
    goodAtCraft,
    goodAtType,
    cerPicList: [`${pictures}/certificate/${number}.jpg`],
    caseThumbList: caseList.flatMap(({ picList }) => picList.slice(0, 1)),
    caseList,
  }
}

/**
 * The kinds of buildings that a craftsman works on, passed as `goodAtType`.
 */
const homes = '公寓'
const villas = '公寓、别墅'
const all = '公寓、别墅、工装'

export const craftsmen = [
  craftsman(1, '周木生', ['高新旗舰店', '何静'], '21', '开放漆、封闭漆、擦色做旧、混油、高光漆', all, [
    '21',
    '22',
    '23',
    '24',
    '25',
  ]),
  craftsman(2, '罗长青', ['武侯店', '唐敏'], '15', '混油、开放漆', all, ['26', '27']),
  craftsman(3, '彭建国', ['武侯店', '唐敏'], '29', '封闭漆、擦色做旧', villas, ['28', '29']),
  craftsman(4, '邓小川', ['金牛店', '谢军'], '12', '混油、开放漆', all, ['30', '31']),
  craftsman(5, '曾德明', ['金牛店', '谢军'], '18', '高光漆、封闭漆', all, ['32', '33']),
  // 冯大勇 and 冯小勇 work together, so they have the same projects.
  craftsman(6, '冯大勇', ['青羊店', '蒋芳'], '16', '仿古漆、混油', all, ['47', '48']),
  craftsman(7, '冯小勇', ['青羊店', '蒋芳'], '10', '混油、仿古漆', all, ['47', '48']),
  craftsman(8, '沈有福', ['成华店', '韩磊'], '13', '旧门翻新、混油', homes, ['36']),
  craftsman(9, '杜山', ['温江店', '陆洁'], '20', '碳化木涂装、户外木油', villas, ['37']),
  craftsman(10, '姚启明', ['锦江店', '宋岚'], '24', '碳化木涂装、混油', all, ['34', '35']),
  craftsman(11, '袁新', ['双流店', '贺平'], '11', '开放漆、封闭漆', homes, ['38']),
]
