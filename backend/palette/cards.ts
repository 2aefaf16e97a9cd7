/*
 * Expands short lists of names and hex colours into full card records and serves them. `makeCards`
 * reads the text of one type, numbers its colours, and adds picture paths and matching colours
 * from the same type. The route filters the finished list and turns the paths into full addresses.
 * Ids, numbers, pictures and matches all follow from a colour's position, so moving an entry
 * changes them.
 */
import type { Colour } from '../../src/palette/collection/records'
import { records, type Area } from '../world'
import { mixColours, rgbOf } from './paints'
import { panoramaPath, roomKinds, scenePath, withFullUrls } from './scenes'

// The colour cards of the Tintora collection, by series and type.

interface CardType {
  /**
   * The first letter of the code begins the number of every card in the series.
   */
  series: [name: string, code: string]
  type: [name: string, code: string]
  /** Pairs of a name and a colour, separated by spaces. */
  colours: string
  /** The finish of an art paint. Missing for plain colours. */
  finish?: string
}

const trending: CardType['series'] = ['流行色', 'WHS01']
const classic: CardType['series'] = ['经典色', 'JDS01']
const textured: CardType['series'] = ['艺术漆质感', 'YSQXG01']

/** Each of these colours comes in four strengths. */
const vintage =
  '砖红 a4503c 陶土 b9714f 焦糖 b07a45 芥末 c39b3f 橄榄 83844a 苔藓 66754f 墨绿 3f5f4f 孔雀 2f6d74 海军 34506e 雾霾 7189a0 茄紫 6b4a63 豆沙 ad7476 玫瑰 b5616a 咖啡 75543f'.replace(
    /(\S+) (\S+)/g,
    (_, name: string, colour: string) =>
      [
        ['浅', mixColours(colour, 'ffffff', 0.55)],
        ['柔', mixColours(colour, 'ffffff', 0.28)],
        ['', colour],
        ['深', mixColours(colour, '000000', 0.22)],
      ]
        .map(([strength, mixed]) => `${strength}${name} ${mixed}`)
        .join(' '),
  )

/**
 * The order counts: an entry's place sets the ids and numbers of its cards, so a new type belongs
 * at the end. Ids leave room for 100 colours in each type; `vintage` has 56, from 14 colours in
 * four strengths. Names can't contain spaces, because a space ends the name.
 */
const cardTypes: CardType[] = [
  {
    series: trending,
    type: ['年度流行色', 'LXS01'],
    colours:
      '桃夭 ffbe98 薄荷曼波 a8cdb6 天空灰 b4c3cf 杏仁奶 ead8c0 落日橘 e58a5c 鼠尾草 a3ae94 静谧蓝 8ca9c4 玫瑰木 b67f78 云朵白 f3f0ea 海盐 cfdde0 开心果 c5d09a 薰衣草 b8a9cc 燕麦 d9cbb4 深海 2f5167 赤陶 bd6b4c 柠檬霜 f2e6a2 樱花 f3cdd0 月光灰 c8c9cc',
  },
  {
    series: classic,
    type: ['法式奶油风', 'FSNYF01'],
    colours:
      '香草奶油 f5ead3 卡布奇诺 d3b99c 奶盖 f7f1e5 焦糖布丁 dcae78 蜜桃慕斯 f3cdb8 燕麦拿铁 dccbb3 黄油 f4e1ae 可颂 d9a970',
  },
  {
    series: classic,
    type: ['简约自然风', 'JYZRF01'],
    colours:
      '原木 c9a77c 晨雾 d9dcd8 竹青 8fa67f 亚麻 d9cdb8 浅溪 bcd0d0 石英 cbc6c0 苔原 98a183 米白 f1ece0 晴空 b5cfe0 沙丘 d7bd98 松针 5f7a66 白桦 e8e4da',
  },
  {
    series: classic,
    type: ['现代轻奢风', 'XDQSF01'],
    colours: '香槟金 d4bd92 高级灰 9b9b9d 午夜蓝 27344d 象牙 f2ebdc',
  },
  {
    series: classic,
    type: ['优雅中式风', 'YYZSF01'],
    colours:
      '月白 d6e4ea 黛青 4b5c6b 胭脂 9d3a44 藤黄 e3b23f 竹月 7f9faf 檀色 b36d55 天青 9dc0c4 玄青 3d3b4f 缃叶 e5d08c 秋香 b8a25c',
  },
  { series: classic, type: ['欧美复古风', 'OMFGF01'], colours: vintage },
  {
    series: textured,
    type: ['砂绒·流纹', 'SFE01-LW01'],
    finish: 'silk',
    colours: '流金 cbb083 银河 b5b9bf 暖杏 d9bfa3 烟粉 cfb0ac 青灰 9aa8aa 墨玉 5b6660',
  },
  {
    series: textured,
    type: ['砂绒·砂纹', 'SFE01-SW01'],
    finish: 'sand',
    colours: '细雪 eae6de 驼色 b99a76 月岩 a5a19b 赭石 a5694a',
  },
  {
    series: textured,
    type: ['砂绒·细纹', 'SFE01-XW01'],
    finish: 'velvet',
    colours: '绣球 a9a6c4 茶白 e6dfd0 鸦青 55656e 石榴 a3524e 豆绿 a9b591',
  },
  {
    series: textured,
    type: ['微水泥·粗砂', 'WSN01-CS01'],
    finish: 'earth',
    colours: '水泥灰 a6a5a1 暖灰 b5ab9f 夯土 b58e6a 白沙 dcd6ca 玄武 5a5b5d',
  },
  {
    series: textured,
    type: ['微水泥·细砂', 'WSN01-XS01'],
    finish: 'concrete',
    colours: '浅灰 c4c4c1 米灰 cec5b6 冷灰 a7afb2 奶咖 c3a88e',
  },
  {
    series: textured,
    type: ['罗马洞石', 'LMD01'],
    finish: 'travertine',
    colours: '米黄洞石 d9c7a5 超白洞石 e6dfd2 银灰洞石 b9b6b0 红洞石 bb8468',
  },
]

/**
 * `place` is the index that `flatMap` passes in. The second colour of the first type (place 0,
 * index 1) gets the id 3001 and the number `W102-2`; the first colour of the next type gets 3100
 * and `J201-1`.
 */
const makeCards = ({ series, type, colours, finish }: CardType, place: number): Colour[] => {
  // All paints are read before any card is made, because `matching` looks ahead in this list and
  // wraps around at its end. Index 0 gets the next three colours, index 1 the second and third
  // after it, index 2 only the third, and index 3 an empty text. With fewer than four colours in a
  // type, a card could match itself.
  const paints = Array.from(colours.matchAll(/(\S+) (\S+)/g), ([, name = '', colour = ''], index) => ({
    name,
    colour,
    number: `${series[1][0]}${(place + 1) * 100 + index + 1}-${(index % 4) + 1}`,
  }))
  /** Returns the colours that go with a card. Some cards have none, and some lists have Chinese commas. */
  const matching = (index: number) =>
    [1, 2, 3]
      .slice(index % 4)
      .map(distance => paints[(index + distance) % paints.length]!)
      .map(({ name, number, colour }) =>
        [name, number, ...Object.values(rgbOf(colour))].join(index % 5 ? ',' : '，'),
      )
      .join('|')
  // A finish decides the kind of picture: types with one show it in a room and also get a close
  // view in `attribute1`; plain colours take turns through five kinds of room. Every fourth card
  // has no panorama.
  return paints.map(({ name, number, colour }, index) => ({
    id: 3000 + place * 100 + index,
    cardStatus: '1',
    cardSeries: series[0],
    cardSeriesCode: series[1],
    cardType: type[0],
    cardTypeCode: type[1],
    cardName: name,
    cardNumber: number,
    ...rgbOf(colour),
    imgUrl: finish
      ? scenePath('finished-room', finish, colour)
      : scenePath('room', roomKinds[index % 5]!, colour),
    attribute1: finish && scenePath('finish', finish, colour),
    attribute3: matching(index),
    solidFigureUrl: index % 4 === 3 ? undefined : panoramaPath(colour),
  }))
}

export const colourCards = records(() => cardTypes.flatMap(makeCards))

/**
 * The series must match. Without a type code, the answer covers the whole series: `YSQXG01` alone
 * gives 28 cards from six types.
 */
export const colours: Area = server =>
  server.route(
    '/app/applets/colorCard/list',
    { fields: ['cardSeriesCode', 'cardTypeCode'], open: true },
    ({ world, fields }) =>
      colourCards(world)
        .filter(
          card =>
            card.cardSeriesCode === fields.cardSeriesCode &&
            (!fields.cardTypeCode || card.cardTypeCode === fields.cardTypeCode),
        )
        .map(card => withFullUrls(card, 'imgUrl', 'attribute1', 'solidFigureUrl')),
  )
